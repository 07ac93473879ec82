export * from '../../media/audio_recorder';
