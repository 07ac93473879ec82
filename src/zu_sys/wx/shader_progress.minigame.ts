export * from '../render/shader_progress.canvas';
