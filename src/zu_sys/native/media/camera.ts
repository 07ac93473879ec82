export * from '../../media/camera';
