import 'zu_sys/native_impl/names.app';

export { Native } from './index';
