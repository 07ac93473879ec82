/*
 * Finds listed words in a text by means of a tree with one level per character. `makeSensitiveMap`
 * builds the tree; `filterSensitiveWord` then strips the text and runs `checkSensitiveWord` from
 * one position after another until a word is found. Words of a single character don't count.
 */
import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_a/util/tool';

/** Tree of words by their characters. `laster` marks the end of a word, unless a longer word begins with it. */
export interface WordTree {
    next: Map<string, WordTree>;
    laster?: boolean;
}

export function makeSensitiveMap(words: string[]): WordTree {
    const root: WordTree = { next: new Map() };
    for (const word of words) {
        let node = root;
        for (const unit of word.split('')) {
            let child = node.next.get(unit);
            if (!child) {
                // If "abc" comes before "ab", the nodes of "ab" already exist and get no mark, so
                // the order of the words doesn't matter.
                if (node.laster) node.laster = false;
                child = { next: new Map(), laster: true };
                node.next.set(unit, child);
            }
            node = child;
        }
    }
    return root;
}

export function checkSensitiveWord(tree: WordTree, text: string, start: number) {
    let node: WordTree | undefined = tree;
    let sensitiveWord = '';
    for (let i = start; i < text.length && !node.laster; i++) {
        const child: WordTree | undefined = node.next.get(text[i]);
        if (!child) break;
        node = child;
        sensitiveWord += text[i];
    }
    // Without a match, `sensitiveWord` can hold the beginning of a word, so only `flag` tells
    // whether one was found.
    return { flag: node.laster === true && sensitiveWord.length > 1, sensitiveWord };
}

export function filterSensitiveWord(text: string, tree: WordTree) {
    const plain = text.replace(/[^\u4e00-\u9fa5\dA-Za-z]/g, '');
    let result = { flag: false, sensitiveWord: '' };
    for (let i = 0; i < plain.length && !result.flag; i++) result = checkSensitiveWord(tree, plain, i);
    if (result.flag && ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('sensitiveWord:', result.sensitiveWord);
    return result;
}
