/** What an event of a virtual node may derive from. */
export class VirtualEvent {}
