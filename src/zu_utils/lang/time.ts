/** Uses the clock of `zu_sys`: two clocks with different start times would disagree. */
export { now } from 'zu_sys/util/time';
