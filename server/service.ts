import type { Web } from './web';

/** A part of the server that handles requests below certain paths. */
export interface Service {
    name: string;
    /** Registers the service's paths; the port opens when all services have started. */
    start(web: Web): void | Promise<void>;
    stop(): void | Promise<void>;
}
