export function installPackages(): void;
export function installChromium(): boolean;
export function findChromium(): string | undefined;
