/** API of the Windows runtime, as far as the game uses it: a canvas, input, files and a key/value store. */
import type { HostTouchEvent } from './minigame';

export type { HostTouchEvent };

type Listen<T> = (listener: (event: T) => void) => void;

export interface WindowsMouseEvent {
    type?: string;
    button?: number;
    buttons?: number;
    clientX?: number;
    clientY?: number;
    deltaX?: number;
    deltaY?: number;
}

/** `kind` 1 is a file, 2 a folder. */
export interface WindowsStats {
    kind: number;
    size: number;
}

export interface WindowsFiles {
    access(path: string): Promise<boolean>;
    mkdir(path: string): Promise<unknown>;
    readFile(path: string): Promise<ArrayBuffer>;
    readdir(path: string): Promise<string[]>;
    rmdir(path: string): Promise<unknown>;
    stat(path: string): Promise<WindowsStats>;
    unlink(path: string): Promise<unknown>;
    writeFile(path: string, data: ArrayBuffer): Promise<unknown>;
}

/** Key/value store for bytes. */
export interface WindowsTable {
    getInfo(): Promise<{ keys: string[] }>;
    getItem(key: string): Promise<ArrayBuffer>;
    setItem(key: string, data: ArrayBuffer): Promise<unknown>;
    remove(key: string): Promise<unknown>;
    clear(): Promise<unknown>;
}

/** All members are on the global object: `const host = globalThis as unknown as WindowsHost`. */
export interface WindowsHost {
    platform: 'mobile' | 'pc';
    canvas?: HTMLCanvasElement;
    Canvas: new () => HTMLCanvasElement;
    onTouchStart: Listen<HostTouchEvent>;
    onTouchMove: Listen<HostTouchEvent>;
    onTouchEnd: Listen<HostTouchEvent>;
    onTouchCancel: Listen<HostTouchEvent>;
    onMouseWheel: Listen<WindowsMouseEvent>;
    onMouseUp: Listen<WindowsMouseEvent>;
    onMouseMove: Listen<WindowsMouseEvent>;
    onMouseDown: Listen<WindowsMouseEvent>;
    onKeyboardInput: Listen<{ value: string }>;
    offKeyboardInput: Listen<{ value: string }>;
    onKeyDown: Listen<{ key: string }>;
    offKeyDown: Listen<{ key: string }>;
    getFileSystemManager(): WindowsFiles;
    createStoreTable(path: string): WindowsTable | Promise<WindowsTable>;
    /** Returns the dependency-list entries of the files that were installed with the game. */
    get_assets?(): unknown;
    read_asset?(path: string): Promise<ArrayBuffer | null> | ArrayBuffer | null;
}
