import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo, methodWithReply } from 'zu_sys/native_impl/util/facade.app';

type Listener = (change: unknown) => void;

const { VoIPChat } = Native;
let isLoggedIn = false;
let confirmLogin!: () => void;
const firstLogin = new Promise<void>((resolve) => {
    confirmLogin = resolve;
});

const members = listenersTo(VoIPChat, 'registerMembersChanged', []);
const speakers = listenersTo(VoIPChat, 'registerSpeakersChanged', []);

/**
 * Returns a function that runs `action` only if the player is logged in, or logged out if `needsLogin` is false.
 * Otherwise, the function rejects with `reason`.
 */
const checkLogin =
    <Values extends unknown[], T>(needsLogin: boolean, reason: string, action: (...values: Values) => Promise<T>) =>
    async (...values: Values) => {
        if (isLoggedIn !== needsLogin) throw reason;
        return action(...values);
    };

const nothing = () => {};
const loggedIn = (isIn: boolean) => (answer: unknown) => {
    isLoggedIn = isIn;
    if (isIn) confirmLogin();
    return answer;
};

export const login = checkLogin(false, '已登陆', methodWithReply(VoIPChat, 'login', loggedIn(true)));
export const logout = checkLogin(true, '已登出', methodWithReply(VoIPChat, 'logout', loggedIn(false)));
export const joinVideoRoom = checkLogin(true, '未登录', methodWithReply(VoIPChat, 'joinVideoRoom', nothing));
export const join = checkLogin(true, '未登录', methodWithReply(VoIPChat, 'join', nothing));
export const exit = checkLogin(true, '未登录', methodWithReply(VoIPChat, 'exit', nothing));
export const updateMuteConfig = checkLogin(true, '未登录', methodWithReply(VoIPChat, 'updateMuteConfig', nothing));

/** Adds the listener after the first login, since the app reports members only to players who are logged in. */
export const registerMembersChanged = (listener: Listener) => void firstLogin.then(() => members.add(listener));
export const unregisterMembersChanged = (listener: Listener) => void firstLogin.then(() => members.remove(listener));
export const { add: registerSpeakersChanged, remove: unregisterSpeakersChanged } = speakers;
