// In Node.js, the package's main file exports nothing, so `maxrects-packer.mjs` is imported instead.
declare module 'maxrects-packer/dist/maxrects-packer.mjs' {
    export * from 'maxrects-packer';
}
