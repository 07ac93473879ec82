import { ZUSYS } from 'zu_sys/index';

/** Returns the path of an image's variant in the file list, such as a compressed one, or `url` if none is listed. */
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
