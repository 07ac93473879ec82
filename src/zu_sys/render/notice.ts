import { gameFrame } from './frame';

const element = (tag: string, name: string, text = '') => {
    const node = document.createElement(tag);
    node.className = name;
    node.textContent = text;
    return node;
};

/** Tells the player something before the game itself can: a title, a line, and what to do about it. */
export const showNotice = (title: string, text: string, label?: string, action?: () => void) => {
    if (document.querySelector('.notice')) return;
    const notice = element('div', 'notice');
    notice.setAttribute('role', 'alertdialog');
    notice.append(element('h1', 'notice-title', title), element('p', 'notice-text', text));
    if (label) {
        const button = element('button', 'notice-button', label);
        button.onclick = () => action?.();
        notice.append(button);
    }
    gameFrame().append(notice);
};
