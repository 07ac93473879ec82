export * from '../../media/video';
