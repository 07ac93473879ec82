export * from '../../media/album';
