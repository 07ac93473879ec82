// The package's main file is no module that Node can import; this one is.
declare module 'maxrects-packer/dist/maxrects-packer.mjs' {
    export * from 'maxrects-packer';
}
