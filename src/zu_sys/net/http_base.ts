export const RESP_TYPE_BIN = 'bin';
export const RESP_TYPE_JSON = 'json';
export const RESP_TYPE_TEXT = 'text';

export const ERR_ABORT = 'ERR_ABORT';
export const ERR_TIMEOUT = 'ERR_TIMEOUT';
export const ERR_ARGS = 'ERR_ARGS';
export const ERR_NORMAL = 'ERR_NORMAL';
export const ERR_LOCATION = 'ERR_LOCATION';
export const ERR_JSON = 'ERR_JSON';
