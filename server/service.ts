import type { Web } from './web';

/** One of the things that run behind the game. */
export interface Service {
    name: string;
    /** Registers the service's paths; the port opens when all services have started. */
    start(web: Web): void | Promise<void>;
    stop(): void | Promise<void>;
}
