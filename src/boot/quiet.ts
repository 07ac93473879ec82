/** Disables logs and warnings for players. Errors are still logged. */
export const quieten = () => {
    console.log = () => {};
    console.warn = () => {};
};
