import { Dialogues } from 'app_b/cfg/school_dialogues/dialogues.struct';
import { Library } from 'app_b/cfg/school_dialogues/library.struct';
import { Principal } from 'app_b/cfg/school_dialogues/principal.struct';
import { Signup } from 'app_b/cfg/school_dialogues/signup.struct';
import { script } from 'content/talk/script';
import { rows } from './rows';

const lines = Object.entries(script).flatMap(([group, talk]) =>
    talk.map(([mood, content, event = ''], i) => ({ tid: Number(group) + i, mood, content, event, underline: null })),
);

// Each table contains all dialogues, so that a guide can open any of them, whichever table is loaded.
export const talkTables = [rows(Dialogues, lines), rows(Principal, lines), rows(Signup, lines), rows(Library, lines)];
