import { popNew, popTip } from 'app_a/util/open';
import { formatTitle } from 'app_a/util/tool';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { ContestPage } from 'app_c/school_competition/contest_page';
import { levels, type Report, reports } from 'app_c/school_competition/samples';
import { Forelet } from 'zu_gui/widget/forelet';

const MAX_NAME_LENGTH = 4;
/** Number of unlocked levels: all but the last one. */
const OPEN_LEVELS = 5;

interface Props {
    /** 0 for the levels, 1 for the reports of battles. */
    selectedTab: number;
    competitionCfg: typeof levels;
    competitionResInfo: Report[];
}

export const schoolCompetitionForelet = new Forelet();

/** Shows the levels in which teachers can compete, and reports of past battles. */
export class SchoolCompetition extends ContestPage<Props> {
    readonly openLevels = OPEN_LEVELS;

    override create() {
        super.create();
        this.initData();
    }

    initData() {
        Object.assign(this.props, { selectedTab: 0, competitionCfg: levels, competitionResInfo: reports });
    }

    selectTab(tab: number) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        this.props.selectedTab = tab;
        this.paint();
    }

    goFight(index: number) {
        if (index >= OPEN_LEVELS) {
            popTip('app_a-widget-tips-tips', { text: '先赢下省级竞赛，才能去全国' });
            return;
        }
        this.closePage();
        const comName = this.props.competitionCfg[index].name;
        popNew('app_c-school_competition-client-choose_stage-choose_stage', { comName });
    }

    showDetail(index: number) {
        const { level, school, isWin } = this.props.competitionResInfo[index];
        popNew('app_c-contest-client-war_report-war_report', { level, school, isWin });
    }

    short(name: string) {
        return formatTitle(name, MAX_NAME_LENGTH);
    }
}
