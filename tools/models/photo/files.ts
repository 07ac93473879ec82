import { makers } from '../../build/makers';
import { startMakers } from '../../build/run';

/** Builds the models and returns the folder with their files. */
export async function makeModels(): Promise<string> {
    const [{ made }] = startMakers(makers.filter(({ name }) => name === 'models'));
    const { folder, error } = await made;
    if (!folder) throw new Error(error);
    return folder;
}
