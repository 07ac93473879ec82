import { ZUSYS } from 'zu_sys/index';

/** Returns the file that the dependency table lists for a picture, which can be a compressed variant. */
export const queryImageRuntimePath = (url: string): string => {
    const { Depend } = ZUSYS;
    return Depend.queryRuntimeFullName(Depend.getPureResPath(url)) ?? url;
};

/** Resolves a path relative to a folder, such as "../images/card.png". */
export const pathFrom = (folder: string, path: string): string => {
    const steps: string[] = [];
    for (const step of (folder + path).split('/')) {
        if (step === '..' && steps.length) steps.pop();
        else if (step !== '.') steps.push(step);
    }
    return steps.join('/');
};
