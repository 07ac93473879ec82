import { HttpDownload } from 'zu_sys/net/http';
import { utf8Decode } from 'zu_sys/util/utf8';

export const loadJson = async (domains: string[], path: string, timeout: number) =>
    JSON.parse(utf8Decode(await new HttpDownload(domains, path, timeout).start()));
