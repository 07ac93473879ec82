// The package's main file is no module that Node.js can import, but this file is.
declare module 'maxrects-packer/dist/maxrects-packer.mjs' {
    export * from 'maxrects-packer';
}
