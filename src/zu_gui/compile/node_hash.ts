import { VNKeyWords } from 'zu_gui/widget/virtaul_node_keyword';
import { anyHash, charHash, iterHashCode, nextHash, objHashCode } from 'zu_utils/util/hash';

/** A node with hashes of its parts. Equal nodes have equal hashes. */
export interface HashedNode {
    tag?: string;
    sid?: number;
    did?: unknown;
    attrs?: Record<string, unknown>;
    children?: HashedNode[];
    nodeHash?: number;
    attrHash?: number;
    styleHash?: number;
    eventHash?: number;
    textHash?: number;
    childHash?: number;
    [VNKeyWords.attrSize]?: number;
}

/** Returns the hash of a text, or of a number's text. An empty text has the hash 0. */
export const calTextHash = (value: unknown) => iterHashCode(String(value), 0, charHash);

export function calJsonHash(value: object): number {
    const hashes = Object.entries(value).map(([key, one]) => nextHash(calTextHash(key), calTextHash(one)));
    return hashes.length ? hashes.reduce(nextHash) : 0;
}

export const calMapHash = (map: Map<unknown, unknown>) =>
    [...map].flat().reduce((hash: number, part) => nextHash(hash, calTextHash(part)), 0);

/** Sets the node's `tag` and `did` from its attributes, and returns a hash of the tag and the other attributes. */
export function calAttrHash(node: HashedNode): number {
    const attrs = node.attrs ?? {};
    if (attrs['w-tag']) node.tag = attrs['w-tag'] as string;
    if ('w-did' in attrs) {
        node.did = attrs['w-did'];
        delete attrs['w-did'];
    }
    const counted = Object.entries(attrs).filter(([name]) => name !== 'w-tag');
    node[VNKeyWords.attrSize] = counted.length;
    return calTextHash(counted.flat().join('')) ^ (node.tag ? calTextHash(node.tag) : 0);
}

export function calNodeHash(node: HashedNode) {
    const { tag = '', sid = 0, attrHash = 0, styleHash = 0, eventHash = 0, textHash } = node;
    const own = nextHash(nextHash(calTextHash(tag), sid), nextHash(attrHash, nextHash(styleHash, eventHash)));
    node.nodeHash = textHash === undefined ? own : nextHash(own, textHash);
    if (tag === 'span') node.childHash = 0;
}

/** Combines the hashes of the children into `childHash`. Does nothing for a "span", or if `childHash` is set. */
export function chFunc(node: HashedNode) {
    if (node.tag === 'span' || node.childHash !== undefined) return;
    node.childHash = (node.children ?? []).reduce(
        (hash, { nodeHash = 0, childHash = 0 }, i) => nextHash(hash, nextHash(nextHash(nodeHash, childHash), i + 1)),
        0,
    );
}

/** Adds a hash to a combined one. The first hash is used as it is. */
export const foldHash = (hash: number | undefined, part: number) => (hash === undefined ? part : nextHash(hash, part));

export const hashOfJson = (value: unknown, hash = 0) =>
    typeof value === 'object' && value !== null ? objHashCode(value, hash) : anyHash(value, hash);
