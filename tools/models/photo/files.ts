import { makers } from '../../build/makers';
import { startMakers } from '../../build/run';

/** The folder with the files of all models as they are now. */
export async function makeModels(): Promise<string> {
    const [{ made }] = startMakers(makers.filter(({ name }) => name === 'models'));
    const { folder, error } = await made;
    if (!folder) throw new Error(error);
    return folder;
}
