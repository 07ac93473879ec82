/** Players need no log. What fails is still said. */
export const quieten = () => {
    console.log = () => {};
    console.warn = () => {};
};
