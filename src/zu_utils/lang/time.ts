/** The framework's clock is the system's: two clocks would drift apart by their starts. */
export { now } from 'zu_sys/util/time';
