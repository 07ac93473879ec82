/** Runs the script at `src` as part of the page. */
export const runScript = (src: string) =>
    new Promise<void>((resolve, reject) => {
        const script = document.createElement('script');
        const end = (settle: () => void) => () => {
            script.remove();
            settle();
        };
        script.charset = 'utf8';
        script.async = true;
        script.crossOrigin = 'anonymous';
        script.onload = end(resolve);
        script.onerror = end(() => reject(new Error(`the script ${src} cannot be loaded`)));
        script.src = src;
        (document.head ?? document.documentElement).append(script);
    });
