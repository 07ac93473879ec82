import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import type { Skeleton } from '@babylonjs/core/Bones/skeleton';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Node } from '@babylonjs/core/node';
import type { IParticleSystem } from '@babylonjs/core/Particles/IParticleSystem';
import { Crowd } from 'engine/crowd/crowd';
import { PersonRig } from 'engine/crowd/person_rig';
import { decodePoseTable } from 'engine/crowd/pose_table';
import { retry } from 'zu_sys/net/retry';
import { reportFailure } from 'zu_utils/util/failure';
import { type Moment, runningMoments } from './animation_event';
import { AnimationGroupChange } from './animation_group_change';
import { AnimationStart } from './animation_start';
import { disposeNodes } from './look/materials';
import { copyModel } from './model_copy';
import type { Imported } from './render3d/loader';
import type { IImageSolt, IMaterialSolt } from './render3d/plain_material';
import type { Scene } from './render3d/scene';
import type { SceneStruct } from './scene_struct';
import { type ITransformCfg, LoaderTool, NodeTools, type Xyz } from './scene_tool';

export interface IModelOpt {
    parent?: unknown;
    /** Id that is written onto every mesh of the model. Picks return it. */
    rayID?: number;
    /** Sub-folder ending in "/". */
    path?: string;
    /** Name of the file without ".gltf". If the constructor receives it, the load starts immediately. */
    fileName?: string;
    modelName?: string | string[];
    insertedCall?: (model: ModelObj) => void;
    animDefault?: boolean;
    particleAutoStart?: boolean;
    imageSolts?: IImageSolt[];
    materialSolts?: IMaterialSolt[];
    needDepthPrePass?: boolean;
    workWithAnimationGroupChange?: boolean;
    skeletonAnimOptimize?: boolean;
    initialWhileAnimChange?: boolean;
    isEffect?: boolean;
    sklaiPath?: string;
    sklaiName?: string;
}

export interface IModelAnimOpt {
    animName: string;
    isLoop?: boolean;
    speed?: number;
    endCall?: () => void;
    startCall?: () => void;
    from?: number;
    to?: number;
    fromPercent?: number;
    toPercent?: number;
    goEnd?: boolean;
    goBegin?: boolean;
}

export interface ITransformObj {
    setPosition(position: Xyz): void;
    setScale(scale: Xyz): void;
    setRotate(angles: Xyz): void;
    setLookAt(point: Xyz): void;
}

/** An object loaded from a file into a scene. */
export interface ISceneObj {
    readonly name: string;
    readonly scene: SceneStruct;
    readonly isReady: boolean;
    isLoaded: boolean;
    isDisposed: boolean;
    dispose(): void;
}

/** An object loaded from a file, below its own root node. */
export interface INodeObj extends ISceneObj, ITransformObj {
    rootImpl?: TransformNode;
}

/** Something attached to a model: a model to create, an existing model, or a node. */
interface Attachment {
    name?: string;
    modelOpt?: IModelOpt;
    model?: ModelObj;
    mesh?: TransformNode;
    transform?: ITransformCfg;
}

export interface IModelAttachOpt extends Attachment {
    skeletonName?: string;
    boneName: string;
}

export interface IModelChildOpt extends Attachment {
    successCall?: (entry: IModelChildOpt) => void;
    isFinished?: boolean;
}

const ALREADY_LOADING = '已在创建时进行加载';
/** Time after which the game continues without a model that hasn't loaded. */
const LOAD_TIMEOUT_MS = 3000;

/** Returns a rejected promise that causes no "unhandled rejection" if nothing awaits it. */
const failed = (reason: unknown): Promise<never> => {
    const failure = Promise.reject(reason);
    failure.catch(() => {});
    return failure;
};

/** Whether a load is still needed. A new attempt to open the school disposes the scene of the previous one. */
const isWanted = ({ isDisposed, scene }: ISceneObj) => !isDisposed && !scene.impl.isDisposed;

/**
 * Retries a load until it succeeds or isn't wanted any more. The returned promise rejects at the first error, so that
 * callers can continue without the result; `failed` gets a promise for the result of the retries.
 */
const loadWithRetries = <T>(
    load: () => Promise<T>,
    isWanted: () => boolean,
    failed: (reason: unknown, retried: Promise<T>) => void,
): Promise<T> =>
    new Promise((done, fail) => {
        const retried: Promise<T> = retry(load, isWanted, (reason) => {
            failed(reason, retried);
            fail(reason);
        });
        retried.then(done, fail);
    });

/**
 * A model or effect in a scene. It can be placed, animated and attached to others before its file is loaded: these
 * settings are stored, and applied in a fixed order afterwards.
 */
export class ModelObj implements INodeObj {
    parent?: unknown;
    rayID?: number;
    path = '';
    fileName?: string;
    modelName?: string | string[];
    option?: IModelOpt;
    /**
     * Rejects at the first error, and is then replaced by a promise for the result of the retries. Use `whenLoaded` to
     * wait for the model itself.
     */
    loadPromise?: Promise<ModelObj>;
    isLoaded = false;
    isDisposed = false;
    /** Whether the model shares the content of another one. */
    isClone = false;
    /** Number of copies that share the content of one model. That model and these copies share this object. */
    cloneInfo = { ref: 0 };
    rootImpl?: TransformNode;
    readonly meshMap = new Map<string, TransformNode>();
    readonly skeletonMap = new Map<string, Skeleton>();
    readonly animationMap = new Map<string, AnimationGroup>();
    readonly particleSysMap = new Map<string, IParticleSystem>();
    particleSysList: IParticleSystem[] = [];
    animation?: AnimationGroup;
    animOpt?: IModelAnimOpt;
    isAnimationLoop = false;
    position?: number[];
    scale?: number[];
    rotate?: number[];
    lookAt?: number[];
    alpha?: number;
    isVisible?: boolean;
    isEnabled = true;
    animDefault = false;
    particleAutoStart = false;
    needDepthPrePass?: boolean;
    skeletonAnimOptimize = false;
    initialWhileAnimChange = false;
    workWithAnimationGroupChange?: boolean;
    changeAnimEnableBlending = false;
    changeAnimBlendSpeed = 0.01;
    imageSolts?: IImageSolt[];
    materialSolts?: IMaterialSolt[];
    insertedCall?: (model: ModelObj) => void;
    sklaiPath?: string;
    sklaiData?: ArrayBuffer;
    attachOptList: IModelAttachOpt[] = [];
    childOptList: IModelChildOpt[] = [];
    animEndCB?: () => void;
    animEventMap?: Map<string, Moment>;
    private parentNode?: Node | null;
    private animationStart?: AnimationStart;
    private resolveArrival!: () => void;
    private readonly arrival = new Promise<void>((done) => {
        this.resolveArrival = done;
    });
    /** Number of particles that each system emits at once when it starts; -1 if it emits them continuously. */
    private readonly bursts = new Map<IParticleSystem, number>();

    constructor(
        readonly name: string,
        readonly scene: SceneStruct,
        options: IModelOpt = {},
    ) {
        this.setOptions(options);
        this.insertedCall = options.insertedCall;
        if (options.fileName) this.startLoad();
    }

    private setOptions(options: IModelOpt): void {
        this.option = options;
        this.parent = options.parent;
        this.rayID = options.rayID;
        this.path = options.path ?? '';
        this.fileName = options.fileName;
        this.modelName = options.modelName;
        this.imageSolts = options.imageSolts;
        this.materialSolts = options.materialSolts;
        this.needDepthPrePass = options.needDepthPrePass;
        this.workWithAnimationGroupChange = options.workWithAnimationGroupChange;
        this.animDefault = !!options.animDefault;
        this.particleAutoStart = !!options.particleAutoStart;
        this.skeletonAnimOptimize = !!options.skeletonAnimOptimize;
        this.initialWhileAnimChange = !!options.initialWhileAnimChange;
    }

    get isReady(): boolean {
        return !!this.rootImpl;
    }

    /** Whether settings are applied immediately. Before the model is loaded, they are only stored. */
    private get isShown(): boolean {
        return this.isLoaded && !this.isDisposed;
    }

    loadAsync(options: Omit<IModelOpt, 'insertedCall'>): Promise<ModelObj> {
        if (this.fileName) {
            this.loadPromise = failed(ALREADY_LOADING);
        } else {
            this.setOptions(options);
            this.startLoad();
        }
        return this.loadPromise!;
    }

    private startLoad(): void {
        this.isEnabled = true;
        this.loadUntilReady(() => this.load());
    }

    /** Loads the model with retries. An error after `isLoaded` was set doesn't cause a second load. */
    private loadUntilReady(load: () => Promise<void>, source?: ModelObj): void {
        const whole = async () => {
            await load();
            this.resolveArrival();
            return this;
        };
        this.loadPromise = loadWithRetries(
            whole,
            () => !this.isLoaded && isWanted(this) && !source?.isDisposed,
            (reason, retried) => {
                if (!this.isDisposed) this.loadPromise = retried;
                // If the source has failed to load, it has already reported the error.
                if (!source || source.isLoaded) reportFailure(`Model ${this.path}${this.fileName}`, reason);
            },
        );
        this.loadPromise.catch(() => {});
    }

    /**
     * Calls back once the model is loaded, however many attempts fail before. Never calls back if the model is
     * disposed.
     */
    whenLoaded(call: (model: ModelObj) => void): void {
        this.arrival.then(() => {
            if (!this.isDisposed) call(this);
        });
    }

    /**
     * Calls back if the model fails to load or takes longer than `LOAD_TIMEOUT_MS`, so that the game can continue
     * without it.
     */
    ifLate(call: () => void): void {
        const timeout = new Promise((_, fail) => setTimeout(fail, LOAD_TIMEOUT_MS));
        Promise.race([this.loadPromise, timeout]).catch(() => {
            if (!this.isDisposed) call();
        });
    }

    private async load(): Promise<void> {
        const insert = this.option?.isEffect ? LoaderTool.insertEffectAsync : LoaderTool.insertMeshAsync;
        await Promise.all([insert(this), this.loadPoses()]);
    }

    /**
     * Loads the poses of people, who are invisible without them. Resolves after the first attempt; retries continue in
     * the background.
     */
    private async loadPoses(): Promise<void> {
        if (!this.skeletonAnimOptimize) return;
        const attempt = async () => {
            [this.sklaiPath, this.sklaiData] = await this.loadSklai();
            if (!this.sklaiData) throw new Error(`no poses for ${this.name}`);
            this.analySkin();
        };
        const areMissing = () => isWanted(this) && !Crowd.of(this.scene.impl).table;
        await new Promise<void>((resolve) => {
            retry(attempt, areMissing, () => resolve())
                .then(resolve, resolve)
                .then(() => this.isShown && this.updateAttached());
        });
    }

    async loadSklai(): Promise<[string?, ArrayBuffer?]> {
        if (!this.skeletonAnimOptimize) return [undefined, undefined];
        return LoaderTool.loadSklai(this, this.option?.sklaiPath, this.option?.sklaiName);
    }

    /** Sets the pose table of the scene, unless another model has already done so. */
    analySkin(): void {
        if (!this.sklaiData || this.isDisposed) return;
        const crowd = Crowd.of(this.scene.impl);
        if (!crowd.table) crowd.usePoses(decodePoseTable(new Uint8Array(this.sklaiData)));
    }

    /** Called with the imported or copied content. Applies the stored settings. */
    loaded({ nodes, particleSystems, skeletons, animationGroups }: Imported): void {
        const [root] = nodes;
        if (this.isDisposed) {
            for (const one of [...animationGroups, ...skeletons]) one.dispose();
            // `false` keeps the textures, which are shared.
            for (const system of particleSystems) system.dispose(false);
            disposeNodes(root);
            return;
        }
        this.isLoaded = true;
        this.rootImpl = root;
        for (const node of nodes) this.registerNode(node);
        this.animation = animationGroups[0];
        for (const group of animationGroups) this.animationMap.set(group.name, group);
        if (this.initialWhileAnimChange) this.animationStart = new AnimationStart(animationGroups);
        for (const skeleton of skeletons) this.skeletonMap.set(skeleton.id, skeleton);
        for (const system of particleSystems) {
            this.bursts.set(system, system.manualEmitCount);
            if (this.particleAutoStart) system.start();
            this.particleSysList.push(system);
            this.particleSysMap.set(system.id, system);
        }
        this.applySettings();
        this.startAnimation();
        try {
            this.insertedCall?.(this);
        } catch (error) {
            // The model is complete. If its load failed now, its copies would never appear.
            reportFailure(`Callback of model ${this.name}`, error);
        }
    }

    private registerNode(node: TransformNode): void {
        this.meshMap.set(node.id, node);
        node.rayID = this.rayID;
        const { material } = node as AbstractMesh;
        if (material && this.needDepthPrePass !== undefined) material.needDepthPrePass = this.needDepthPrePass;
    }

    private applySettings(): void {
        const root = this.rootImpl!;
        if (this.position) NodeTools.positNode(root, this.position);
        if (this.scale) NodeTools.scaleNode(root, this.scale);
        if (this.rotate) NodeTools.rotateNode(root, this.rotate);
        if (this.lookAt) NodeTools.nodeLookAt(root, this.lookAt);
        if (this.alpha !== undefined) this.applyAlpha(this.alpha);
        root.setEnabled(this.isEnabled);
        this.updateAttached();
        this.updateChildren();
        root.parent = this.parentNode ?? null;
    }

    private startAnimation(): void {
        if (!this.animDefault) {
            if (this.animOpt) this.performAnim();
        } else {
            this.animation?.start(true, 1);
        }
    }

    setPosition(position: Xyz): void {
        this.position = [...position];
        if (this.isShown) NodeTools.positNode(this.rootImpl!, position);
    }

    setPostion(position: Xyz): void {
        this.setPosition(position);
    }

    setScale(scale: Xyz): void {
        this.scale = [...scale];
        if (this.isShown) NodeTools.scaleNode(this.rootImpl!, scale);
    }

    setRotate(rotate: Xyz): void {
        this.rotate = [...rotate];
        if (this.isShown) NodeTools.rotateNode(this.rootImpl!, rotate);
    }

    setLookAt(point: Xyz): void {
        this.lookAt = [...point];
        if (this.isShown) NodeTools.nodeLookAt(this.rootImpl!, point);
    }

    setAlpha(alpha: number): void {
        this.alpha = alpha;
        if (this.isShown) this.applyAlpha(alpha);
    }

    private applyAlpha(alpha: number): void {
        for (const { material } of this.rootImpl!.getChildMeshes()) if (material) material.alpha = alpha;
    }

    setVisible(isVisible: boolean): void {
        this.isVisible = isVisible;
        if (this.isShown) for (const mesh of this.rootImpl!.getChildMeshes()) mesh.isVisible = isVisible;
    }

    setEnabled(isEnabled: boolean): void {
        this.isEnabled = isEnabled;
        if (this.isShown && isEnabled !== undefined) this.rootImpl!.setEnabled(isEnabled);
    }

    setParentNode(node?: Node | null): void {
        this.parentNode = node;
        if (this.isShown) this.rootImpl!.parent = node ?? null;
    }

    setAnim(request: IModelAnimOpt): void {
        this.animOpt = request;
        if (this.isShown) this.performAnim();
    }

    private performAnim(): void {
        const request = this.animOpt;
        if (this.workWithAnimationGroupChange) {
            if (!request) return;
            const { animName, startCall, endCall } = request;
            const { name, animationMap, animation } = this;
            this.animation = AnimationGroupChange.animChangeTo(
                name,
                animName,
                animationMap,
                animation,
                startCall,
                endCall,
            );
            return;
        }
        this.stopCurrent();
        if (!request) return;
        const group = this.animationMap.get(request.animName);
        if (group) this.play(group, request);
        else console.warn(`${request.animName} 动画不存在！`);
        this.animation = group;
        this.isAnimationLoop = !!request.isLoop;
    }

    private stopCurrent(): void {
        const group = this.animation;
        if (!group) return;
        if (this.changeAnimEnableBlending && group.isStarted) {
            group.loopAnimation = false;
            this.blend(group);
        } else {
            group.onAnimationGroupEndObservable.clear();
            group.stop();
        }
    }

    /** Enables blending for this model only: clones the animations that it may share with copies. */
    private blend(group: AnimationGroup): void {
        for (const targeted of group.targetedAnimations) {
            const { animation } = targeted;
            const isOwn = animation.enableBlending || animation.getEvents().length > 0;
            targeted.animation = isOwn ? animation : animation.clone();
            targeted.animation.enableBlending = true;
            targeted.animation.blendingSpeed = this.changeAnimBlendSpeed;
        }
    }

    private play(group: AnimationGroup, request: IModelAnimOpt): void {
        const { isLoop = false, speed = 1, endCall, fromPercent, toPercent } = request;
        const span = group.to - group.from;
        const from = request.from ?? (fromPercent === undefined ? group.from : fromPercent * span);
        const to = request.to ?? (toPercent === undefined ? group.to : toPercent * span);
        if (this.animationStart) this.animationStart.restore();
        else if (this.changeAnimEnableBlending) this.blend(group);
        if (group.isStarted && isLoop) {
            console.warn(`${request.animName} 动画已经执行！`);
            group.onAnimationGroupEndObservable.clear();
            group.stop();
        }
        group.onAnimationGroupEndObservable.clear();
        if (endCall) group.onAnimationGroupEndObservable.add(endCall);
        group.start(isLoop, speed, from, to);
        if (!this.animationStart && request.goEnd) {
            group.goToFrame(group.to);
            if (request.goBegin) group.goToFrame(group.from);
        }
    }

    stopAnim(): void {
        if (this.workWithAnimationGroupChange) return;
        if (this.isShown) this.stopCurrent();
        else this.animOpt = undefined;
    }

    pauseAnim(): void {
        if (this.isShown) this.animation?.pause();
        else this.animOpt = undefined;
    }

    private eachAnimation(call: (group: AnimationGroup) => void): void {
        if (this.isShown) this.animationMap.forEach(call);
    }

    /**
     * Calls `listener` whenever an animation reaches the moment with this name. Only finds moments of animations that
     * are running now or were running at an earlier call.
     */
    async addAnimationEventListen(key: string, listener: () => void): Promise<void> {
        await this.loadPromise;
        this.animEventMap ??= new Map();
        for (const event of runningMoments(this.animationMap.values()))
            this.animEventMap.set(event._zu_eventKey, event);
        const event = this.animEventMap.get(key);
        if (!event) console.warn(`AnimationEvent Not Found - ${key}`);
        else if (event._zu_listenList.includes(listener)) {
            console.warn(`再次相同监听 AnimationEvent - ${key}, 被忽略`);
        } else event._zu_addListen(listener);
    }

    stopAllAnim(): void {
        this.eachAnimation((group) => group.stop());
    }

    pauseAllAnim(): void {
        this.eachAnimation((group) => group.pause());
    }

    restartAllAnim(): void {
        this.eachAnimation((group) => group.restart());
    }

    playAllAnim(loop = true): void {
        this.eachAnimation((group) => group.play(loop));
    }

    startAllAnim(loop = true, speed = 1): void {
        this.eachAnimation((group) => group.start(loop, speed));
    }

    stopAllParticle(): void {
        for (const system of this.particleSysList) system.stop();
    }

    startAllParticle(delay = 0): void {
        for (const system of this.particleSysList) system.start(delay);
    }

    /** Restarts all particle systems, including bursts that were already emitted. */
    restartAllParticle(): void {
        for (const [system, burst] of this.bursts) {
            system.stop();
            system.reset();
            system.manualEmitCount = burst;
            system.start();
        }
    }

    animEndCall(): void {
        const call = this.animEndCB;
        this.animEndCB = undefined;
        call?.();
    }

    /** Returns a copy, which shares the content if possible. Like any model, it can be set up before it is loaded. */
    clone(name: string, rayID = -1): ModelObj | undefined {
        if (this.isDisposed) {
            console.error('模型已销毁不能克隆。');
            return undefined;
        }
        const copy = new ModelObj(name, this.scene);
        if (this.loadPromise) copy.loadUntilReady(() => copy.loadAsCopy(this, rayID), this);
        else copy.loadPromise = failed('无法clone');
        return copy;
    }

    /** Whether the model has skins or morph targets. These can't be shared, so each copy is imported separately. */
    private get isDeformable(): boolean {
        return this.skeletonMap.size > 0 || this.rootImpl!.getChildMeshes().some((mesh) => mesh.morphTargetManager);
    }

    private async loadAsCopy(source: ModelObj, rayID: number): Promise<void> {
        await source.loadPromise;
        const hasRequest = !!this.animOpt;
        this.setOptions({ ...source.option, rayID, initialWhileAnimChange: false });
        this.animDefault &&= !hasRequest;
        if (source.isDisposed) throw new Error(`${source.name} was disposed before ${this.name} was copied from it`);
        if (source.isDeformable) await this.load();
        else this.shareContentOf(source);
        if (this.rootImpl) this.rootImpl.id = '__root__';
    }

    private shareContentOf(source: ModelObj): void {
        this.isClone = true;
        this.cloneInfo = source.cloneInfo;
        this.cloneInfo.ref++;
        this.loaded(copyModel(source));
    }

    /** Attaches a model or a node to a bone as soon as both are loaded. */
    setAttach(entry: IModelAttachOpt): void {
        if (this.isDisposed) return;
        this.attachOptList.push(entry);
        if (entry.modelOpt) entry.model = this.scene.insertMesh(entry.name ?? this.name, entry.modelOpt);
        const update = () => {
            entry.mesh ??= entry.model?.rootImpl;
            if (this.isShown) this.updateAttached();
        };
        update();
        if (!entry.mesh) entry.model?.whenLoaded(update);
    }

    private updateAttached(): void {
        // The pose table determines which bones people have.
        if (this.rig && !Crowd.of(this.scene.impl).table) return;
        const ready = this.attachOptList.filter((entry) => entry.mesh);
        this.attachOptList = this.attachOptList.filter((entry) => !entry.mesh);
        for (const entry of ready.reverse()) this.attach(entry);
    }

    private get rig(): PersonRig | undefined {
        return this.rootImpl!.getDescendants<PersonRig>(true, (node) => node instanceof PersonRig)[0];
    }

    private attach({ mesh, skeletonName, boneName, transform }: IModelAttachOpt): void {
        const { rig } = this;
        if (rig) {
            const bone = rig.boneNode(boneName);
            if (!bone) return;
            mesh!.parent = bone;
        } else {
            const skeleton = this.skeletonMap.get(skeletonName ?? '');
            const bone = skeleton?.bones[skeleton.getBoneIndexByName(boneName)];
            if (!bone) return;
            mesh!.attachToBone(bone, this.rootImpl!);
        }
        NodeTools.nodeTransform(mesh!, transform);
    }

    /** Adds another model or a node as a child. */
    setChildModelOpt(entry: IModelChildOpt): void {
        if (this.isDisposed) return;
        this.childOptList.push(entry);
        const { modelOpt } = entry;
        if (modelOpt) {
            const insertedCall = () => entry.successCall?.(entry);
            entry.model = this.scene.insertMesh(entry.name ?? this.name, { ...modelOpt, insertedCall });
        }
        if (this.isLoaded) this.updateChildren();
    }

    private updateChildren(): void {
        for (const entry of this.childOptList) {
            if (entry.isFinished) continue;
            entry.isFinished = true;
            const { model, mesh, transform } = entry;
            if (model) {
                model.setParentNode(this.rootImpl);
                model.place(transform);
            } else if (mesh) {
                mesh.parent = this.rootImpl!;
                NodeTools.nodeTransform(mesh, transform);
            }
        }
    }

    private place({ position, scale, rotate }: ITransformCfg = {}): void {
        if (position) this.setPosition(position);
        if (scale) this.setScale(scale);
        if (rotate) this.setRotate(rotate);
    }

    dispose(): void {
        if (this.isDisposed) return;
        this.isDisposed = true;
        if (this.isClone) this.cloneInfo.ref--;
        this.loadPromise = undefined;
        for (const group of this.animationMap.values()) {
            group.stop();
            group.dispose();
        }
        for (const system of this.particleSysList) {
            system.stop();
            system.dispose(false);
        }
        for (const entry of this.childOptList) {
            entry.isFinished = true;
            if (entry.model) entry.model.dispose();
            else entry.mesh?.dispose();
        }
        if (this.rootImpl) disposeNodes(this.rootImpl);
        for (const skeleton of this.skeletonMap.values()) skeleton.dispose();
        for (const map of [this.meshMap, this.skeletonMap, this.particleSysMap, this.animationMap, this.bursts])
            map.clear();
        this.attachOptList = [];
        this.childOptList = [];
        this.particleSysList = [];
        this.animation = undefined;
        this.rootImpl = undefined;
        this.insertedCall = undefined;
        this.sklaiData = undefined;
        this.option = undefined;
    }
}

export interface IAppendOpt {
    path?: string;
    fileName?: string;
    modelName?: string | string[];
    loadedCall?: (appender: AppendModelObj) => void;
}

/** Adds the whole content of a scene file to a scene. `dispose` doesn't remove it. */
export class AppendModelObj implements ISceneObj {
    path = '';
    fileName?: string;
    modelName?: string | string[];
    loadedCall?: (appender: AppendModelObj) => void;
    isLoaded = false;
    isDisposed = false;
    loadPromise?: Promise<AppendModelObj>;
    /** Always false, since this object doesn't store the root of the added nodes. */
    readonly isReady = false;

    constructor(
        readonly name: string,
        readonly scene: SceneStruct,
        options: IAppendOpt = {},
    ) {
        this.loadedCall = options.loadedCall;
        if (options.fileName) this.startLoad(options);
    }

    loadAsync(options: Omit<IAppendOpt, 'loadedCall'>): Promise<AppendModelObj> {
        if (this.fileName) this.loadPromise = failed(ALREADY_LOADING);
        else this.startLoad(options);
        return this.loadPromise!;
    }

    private startLoad({ path = '', fileName, modelName }: IAppendOpt): void {
        this.path = path;
        this.fileName = fileName;
        this.modelName = modelName;
        const load = async () => {
            await LoaderTool.loadSceneAsync(this);
            return this;
        };
        this.loadPromise = loadWithRetries(
            load,
            () => isWanted(this),
            (reason, retried) => {
                if (!this.isDisposed) this.loadPromise = retried;
                reportFailure(`Scene ${path}${fileName}`, reason);
            },
        );
        this.loadPromise.catch(() => {});
    }

    appened(_scene: Scene): void {
        if (this.isDisposed) return;
        this.isLoaded = true;
        this.loadedCall?.(this);
    }

    dispose(): void {
        this.isDisposed = true;
        this.loadPromise = undefined;
    }
}
