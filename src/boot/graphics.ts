const software = /swiftshader|llvmpipe|software|basic render/i;

/** Returns false if WebGL is known to run in software, where antialiasing is slow. */
export const hasGpu = () => {
    const gl = document.createElement('canvas').getContext('webgl');
    const names = gl?.getExtension('WEBGL_debug_renderer_info');
    const name = names && gl?.getParameter(names.UNMASKED_RENDERER_WEBGL);
    gl?.getExtension('WEBGL_lose_context')?.loseContext();
    return !software.test(String(name));
};
