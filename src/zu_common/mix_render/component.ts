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
    /**
     * Distance from the camera at which the plane has the given size. If above 0, the plane grows with its distance, so
     * that it looks equally large to a perspective camera.
     */
    distanceCamera?: number;
    /** Mesh that the plane is an instance of. */
    OrignalPlane?: Mesh;
}

export interface WidgetOptions {
    wname: string;
    prop: { width: number; height: number; [name: string]: unknown };
}

export interface PlaneTransform {
    position?: readonly number[];
    rotation?: readonly number[];
    scaling?: readonly number[];
    parent?: Node | null;
}

/** Functions that create, update and destroy the two halves of a component: its widget and its plane. */
export interface ComponentSteps {
    UIFactory(options: WidgetOptions): Widget | undefined;
    MeshFactory(options: MeshOptions): AbstractMesh | undefined;
    UIUpdate(component: MixComponent, props: Record<string, unknown>): void;
    MeshUpdate(component: MixComponent, transform: PlaneTransform): void;
    UIDestroy(component: MixComponent): void;
    MeshDestroy(component: MixComponent): void;
    /** Creates the plane of a copy, which shows the same widget. */
    Clone(component: MixComponent, options: MeshOptions): AbstractMesh | undefined;
}

/**
 * A widget that is shown on a plane in a 3D scene, or a copy that shows the widget of another component. Destroyed
 * components are reused.
 */
export class MixComponent {
    /** All active components. */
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
    /** Rectangle of the widget in the atlas. */
    mapbox?: Rect;
    orignal?: MixComponent;
    private clones: MixComponent[] = [];

    /** Returns an inactive component if its widget or its plane can't be created. */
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

    /** Creates another plane that shows the same part of the atlas. It is destroyed together with this component. */
    clone(options: MeshOptions): MixComponent {
        const copy = MixComponent.take();
        this.clones.push(copy);
        return copy.start({ meshObj: MixComponent.Clone(this, options), orignal: this });
    }

    updateUI(props: Record<string, unknown>): void {
        if (this.isActive) MixComponent.UIUpdate(this, props);
    }

    updateMesh(transform: PlaneTransform): void {
        if (this.isActive) MixComponent.MeshUpdate(this, transform);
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
