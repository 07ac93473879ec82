/** Optional base class for events of virtual nodes. */
export class VirtualEvent {}
