export * from '../render/shader_texture.canvas';
