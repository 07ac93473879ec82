/**
 * Defines string constants for render states, camera types and light types; the render states
 * double as a union type.
 */
export const SceneRenderFlags = { active: 'active', pause: 'pause', dispose: 'dispose' } as const;
export type SceneRenderFlags = (typeof SceneRenderFlags)[keyof typeof SceneRenderFlags];

export const CAMERATYPES = {
    ArcRotateCamera: 'ArcRotateCamera',
    UniversalCamera: 'UniversalCamera',
    TargetCamera: 'TargetCamera',
} as const;

export const LIGHTTYPES = { HemisphericLight: 'HemisphericLight' } as const;
