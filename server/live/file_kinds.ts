export const isBundle = (path: string) => /^(\w+)\/\1\.js$/.test(path);
export const isTemplates = (path: string) => /^\w+\/templates\.js$/.test(path);
export const isPicture = (path: string) => /^(psd|res_3d\/images)\/\w+\.(png|jpg)$/.test(path);
export const isModel = (path: string) => path.endsWith('.gltf');
export const isPoses = (path: string) => path.endsWith('.sklai');

/** Whether the file contains a model, its geometry or the poses of people. */
export const isModelData = (path: string) => isModel(path) || isPoses(path) || path.endsWith('.mesh.bin');

const isTable = (path: string) => path.endsWith('.jcfg');
const isFont = (path: string) => path.startsWith('res_3d/font/');

/** Whether the file takes long to decode. */
export const isSlow = (path: string) => isFont(path) || isPicture(path) || isModelData(path);

/** Whether pages can replace the file without the rest of its package. */
export const isReplaceable = (path: string) => isTable(path) || isSlow(path);

/**
 * Returns the package's folder if the file contains its templates, styles or widget configuration. These are replaced
 * together.
 */
export const screensOf = (path: string) =>
    /^(\w+\/)(?:templates\.js|combine(?:_img)?\.(?:dcss|kcss|widcfg))$/.exec(path)?.[1];
