export * from '../render/render_launcher.canvas';
