export * from '../render/webgl';
