import { gameFrame } from './frame';
import { showOneByOne } from './notice_queue';

const element = (tag: string, name: string, text = '') => {
    const node = document.createElement(tag);
    node.className = name;
    node.textContent = text;
    return node;
};

/**
 * Tells the player something where the game itself can't: a title, a line, and what to do about it. It stays until its
 * button is pressed or the function that this gives is called.
 */
export const showNotice = showOneByOne(({ title, text, label }, end) => {
    // The page has told already that the game cannot start.
    if (document.querySelector('.notice')) {
        end();
        return undefined;
    }
    const notice = element('div', 'notice');
    notice.setAttribute('role', 'alertdialog');
    notice.append(element('h1', 'notice-title', title), element('p', 'notice-text', text));
    const close = (isPressed?: boolean) => {
        notice.remove();
        end(isPressed);
    };
    if (label) {
        const button = element('button', 'notice-button', label);
        button.onclick = () => close(true);
        notice.append(button);
    }
    gameFrame().prepend(notice);
    return () => close();
});
