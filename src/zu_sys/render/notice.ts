import { gameFrame } from './frame';
import { showOneByOne } from './notice_queue';

const element = (tag: string, name: string, text = '') => {
    const node = document.createElement(tag);
    node.className = name;
    node.textContent = text;
    return node;
};

/**
 * Shows a notice as an element of the page, with a title, a text and perhaps a button. It stays until the button is
 * pressed or the returned function is called.
 */
export const showNotice = showOneByOne(({ title, text, label }, end) => {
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
