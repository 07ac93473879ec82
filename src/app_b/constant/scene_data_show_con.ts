export const CAMERA_INIT = { x: -12, y: 50, z: 44, size: 21 } as const;

export const CAMERA_LIMIT = { maxX: 20, minX: -85, maxZ: 53, minZ: -15 } as const;

export const SCREEN_QUARTER_OFFSET = { x: 2.5, z: -1.5 } as const;

export const SceneNameGroup = { mainSceneName: 'MAIN_SCENE', effectSceneName: 'EFFECT_SCENE' } as const;
