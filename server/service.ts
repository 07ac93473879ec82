import type { Web } from './web';

/** A part of the server that is started and stopped with it, and can handle requests below certain paths. */
export interface Service {
    name: string;
    /** Registers the service's paths, if any. The port opens when all services have started. */
    start(web: Web): void | Promise<void>;
    stop(): void | Promise<void>;
}
