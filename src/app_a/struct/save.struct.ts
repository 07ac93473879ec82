import { bytes, record, Usize } from 'zu_utils/serialization/record';

/** Card album and other stores, saved with the snapshot of the frame `saveFram`. */
export const SavedCards = record('app_a/struct/save.SavedCards', {}, { saveFram: Usize, data: bytes });
export type SavedCards = InstanceType<typeof SavedCards>;
