import { save_con } from 'app_a/cmd/data_con';
import { moodChangeAnim } from 'app_a/util/animation';
import { NpcTotalMoodC } from 'app_b/ecs/component/npc_cmd_c';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

/** Face and colour of the mood, the best first. `from` is the lowest mood of each. */
const BANDS = [
    { from: 81, icon: 'tb_happy', color: '#50b842' },
    { from: 41, icon: 'tb_haipa', color: '#f4bc4a' },
    { from: Number.NEGATIVE_INFINITY, icon: 'tb_anger1', color: '#ff2d1c' },
];

export const checkMood = (mood: number) => BANDS.find(({ from }) => mood >= from)!;

const PULSE_MS = 300;
const REST_MS = 3000;

export const moodForelet = new Forelet();

/** Shows the mood of the school. */
export class Mood extends Widget<{ mood: number; icon: string; color: string }> {
    private lastFace?: string;
    private isResting = false;

    override create() {
        super.create();
        this.read();
        this.lastFace = this.props.icon;
    }

    updataPage() {
        this.read();
        this.paint();
        const { icon } = this.props;
        const isNew = icon !== this.lastFace;
        if (!isNew && this.isResting) return;
        moodChangeAnim(this, 'icon', PULSE_MS);
        this.lastFace = icon;
        if (isNew) return;
        this.isResting = true;
        const timer = setTimeout(() => {
            this.isResting = false;
        }, REST_MS);
        this.atEnd(() => clearTimeout(timer));
    }

    private read() {
        const mood = save_con.world.single(NpcTotalMoodC).info;
        const { icon, color } = checkMood(mood);
        this.props = { mood, icon, color };
    }
}
