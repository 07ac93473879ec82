import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Node } from '@babylonjs/core/node';
import type { Scene } from '@babylonjs/core/scene';
import type { Widget } from 'zu_gui/widget/widget';
import type { Rect } from './shelves';

export interface MeshOptions {
    mname: string;
    width: number;
    height: number;
    scene?: Scene;
    layerMask?: number;
    renderingGroupId?: number;
    billboardMode?: number;
    /** Above 0 the plane keeps its size on the screen: that is the distance at which it has its own. */
    distanceCamera?: number;
    /** What the plane is an instance of. */
    OrignalPlane?: Mesh;
}

export interface WidgetOptions {
    wname: string;
    prop: { width: number; height: number; [name: string]: unknown };
}

export interface Placing {
    position?: readonly number[];
    rotation?: readonly number[];
    scaling?: readonly number[];
    parent?: Node | null;
}

/** How the two halves of a component are made, changed and taken away. */
export interface ComponentSteps {
    UIFactory(options: WidgetOptions): Widget | undefined;
    MeshFactory(options: MeshOptions): AbstractMesh | undefined;
    UIUpdate(component: MixComponent, props: Record<string, unknown>): void;
    MeshUpdate(component: MixComponent, placing: Placing): void;
    UIDestroy(component: MixComponent): void;
    MeshDestroy(component: MixComponent): void;
    /** The plane of a copy, which shows what the component shows. */
    Clone(component: MixComponent, options: MeshOptions): AbstractMesh | undefined;
}

/** One widget that hangs in a scene, or a copy that shows another's. Those taken down are used again. */
export class MixComponent {
    /** All that hang somewhere. */
    static readonly pool = new Set<MixComponent>();
    static readonly recyclePool: MixComponent[] = [];
    static UIFactory: ComponentSteps['UIFactory'];
    static MeshFactory: ComponentSteps['MeshFactory'];
    static UIUpdate: ComponentSteps['UIUpdate'];
    static MeshUpdate: ComponentSteps['MeshUpdate'];
    static UIDestroy: ComponentSteps['UIDestroy'];
    static MeshDestroy: ComponentSteps['MeshDestroy'];
    static Clone: ComponentSteps['Clone'];

    meshObj?: AbstractMesh;
    uiObj?: Widget;
    /** The widget's place in the atlas. */
    mapbox?: Rect;
    orignal?: MixComponent;
    private clones: MixComponent[] = [];

    /** Inactive when one of its halves can't be made. */
    static Create(mesh: MeshOptions, widget: WidgetOptions): MixComponent {
        const uiObj = MixComponent.UIFactory(widget);
        const meshObj = uiObj && MixComponent.MeshFactory(mesh);
        return MixComponent.take().start({ uiObj, meshObj });
    }

    static forEach(call: (component: MixComponent) => void): void {
        MixComponent.pool.forEach(call);
    }

    private static take(): MixComponent {
        return MixComponent.recyclePool.pop() ?? new MixComponent();
    }

    private start(halves: Pick<MixComponent, 'uiObj' | 'meshObj' | 'orignal'>): this {
        Object.assign(this, halves);
        MixComponent.pool.add(this);
        if (!this.meshObj) this.destroy();
        return this;
    }

    get isActive(): boolean {
        return MixComponent.pool.has(this);
    }

    /** Another plane that shows the same part of the atlas. */
    clone(options: MeshOptions): MixComponent {
        const copy = MixComponent.take();
        this.clones.push(copy);
        return copy.start({ meshObj: MixComponent.Clone(this, options), orignal: this });
    }

    updateUI(props: Record<string, unknown>): void {
        if (this.isActive) MixComponent.UIUpdate(this, props);
    }

    updateMesh(placing: Placing): void {
        if (this.isActive) MixComponent.MeshUpdate(this, placing);
    }

    destroy(): void {
        if (!this.isActive) return;
        for (const copy of [...this.clones].reverse()) copy.destroy();
        const siblings = this.orignal?.clones;
        siblings?.splice(siblings.indexOf(this), 1);
        MixComponent.pool.delete(this);
        MixComponent.UIDestroy(this);
        MixComponent.MeshDestroy(this);
        Object.assign(this, { uiObj: undefined, mapbox: undefined, meshObj: undefined, orignal: undefined });
        MixComponent.recyclePool.push(this);
    }
}
