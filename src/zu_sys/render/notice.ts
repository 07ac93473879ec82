import { gameFrame } from './frame';

const element = (tag: string, name: string, text = '') => {
    const node = document.createElement(tag);
    node.className = name;
    node.textContent = text;
    return node;
};

/**
 * Tells the player something where the game itself can't: a title, a line, and what to do about it. The first notice
 * stays until its button is pressed or the function that this gives is called.
 */
export const showNotice = (title: string, text: string, label?: string, action?: () => void): (() => void) => {
    if (document.querySelector('.notice')) return () => {};
    const notice = element('div', 'notice');
    notice.setAttribute('role', 'alertdialog');
    notice.append(element('h1', 'notice-title', title), element('p', 'notice-text', text));
    if (label) {
        const button = element('button', 'notice-button', label);
        button.onclick = () => {
            notice.remove();
            action?.();
        };
        notice.append(button);
    }
    gameFrame().append(notice);
    return () => notice.remove();
};
