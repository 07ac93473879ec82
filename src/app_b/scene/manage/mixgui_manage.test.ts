import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { expect, test, vi } from 'vitest';
import { MixGuiManage } from './mixgui_manage';

const hanging = new Set<Label>();

class Label {
    meshObj = {};
    position?: readonly number[];
    constructor(readonly props: { text: string; idx: number }) {
        hanging.add(this);
    }
    updateMesh({ position }: { position?: readonly number[] }) {
        this.position = position ?? this.position;
    }
}

vi.mock('zu_common/mix_render/mix_gui_babylon', () => ({
    MixGUIBabylon: class {
        remove = (label: Label) => hanging.delete(label);
    },
}));

MixGuiManage.creatPool({
    creatMixgui: (_layer: unknown, _name: string, _distance: number, _type: string, props: Label['props']) =>
        new Label(props),
    cancelUseMixgui() {},
} as unknown as RecyclePool);

const texts = () => [...hanging].map(({ props }) => props.text);
const hang = (type: string, text: string, eid?: string) => {
    const anchor = eid ? { eid, node: {} } : [1, 0, 2];
    MixGuiManage.createMixGui(type, anchor, { width: 100, height: 100, text }, 'tips');
    return [...hanging].at(-1)!;
};

test('labels hang over heads or in their places, and are found again', () => {
    MixGuiManage.init();
    expect(hang('staticText', 'old', 'lily').position).toEqual([0, 3, 0]);
    expect(hang('staticText', 'new', 'lily').position).toEqual([0, 3, 0]);
    const rising = hang('dynamicText', '+5');
    expect(rising.position).toEqual([1, 0, 2]);
    // Only the newest label of a character is found by its name.
    MixGuiManage.recycleMixGui('lily', 'staticText');
    MixGuiManage.recycleMixGui('lily', 'staticText');
    MixGuiManage.recycleMixGui('nobody', 'staticText');
    expect(texts()).toEqual(['old', '+5']);
    MixGuiManage.recycleMixGui(rising.props.idx, 'dynamicText');
    MixGuiManage.recycleAllOf('lily');
    expect(texts()).toEqual([]);
});

test('there are never more than a hundred labels', () => {
    const labels = Array.from({ length: 120 }, (_, i) => hang('dynamicText', String(i)));
    expect(hanging.size).toBe(100);
    MixGuiManage.recycleMixGui(labels[0].props.idx, 'dynamicText');
    hang('dynamicText', 'one more');
    expect(texts()).toContain('one more');
});
