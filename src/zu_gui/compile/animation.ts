/*
 * Expands the short animations of a style, separated by commas, to seven words each, and reads
 * their names. Words are recognized by their form and not by their position, except for the name,
 * which comes first.
 */
import { SourceError } from './sections';

/**
 * The unit is required: it tells a time such as "2s" from the repeat count "2".
 */
const isTime = (word: string) => /^[\d.]+m?s$/.test(word);
const directions = new Set(['normal', 'reverse', 'alternate', 'alternate-reverse']);
const fills = new Set(['none', 'forwards', 'backwards', 'both']);

function complete(text: string, line: number): string {
    const [name, ...words] = text.trim().split(/\s+/);
    // The first time is the duration and the second the delay, wherever they stand: "fade 2 1s
    // 50ms" becomes "fade 1s linear 50ms 2 normal none".
    const [duration, delay = '0ms'] = words.filter(isTime);
    if (!duration) throw new SourceError(`an animation is "name 300ms", not "${text.trim()}"`, line);
    let [timing, count, direction, fill] = ['linear', '1', 'normal', 'none'];
    for (const word of words.filter((one) => !isTime(one))) {
        if (word === 'infinite' || /^\d+$/.test(word)) count = word;
        else if (directions.has(word)) direction = word;
        else if (fills.has(word)) fill = word;
        else timing = word;
    }
    return [name, duration, timing, delay, count, direction, fill].join(' ');
}

/** Adds the default values that authors leave out: the GUI engine needs all seven words, in order. */
export const completeAnimation = (text: string, line = 0) =>
    text
        .split(',')
        .filter((one) => one.trim())
        .map((one) => complete(one, line))
        .join(',');

/**
 * Gaps aren't filtered here, so an empty text gives one empty name.
 */
export const namesOfAnimation = (text: string) => text.split(',').map((one) => one.trim().split(/\s+/)[0]);
