export * from 'zu_sys/native_impl/media/audio.app';
