import { NpcType } from 'app_b/constant/npc_con';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcAttrC } from 'app_b/ecs/component/npc_fun_c';
import { InterNetBarStateC, InternetPrizeCmdC, OpenInternetCardCmdC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { InternetShowCmdC } from 'app_b/ecs/component/school_show_c';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { randomInt } from 'zu_utils/math/math';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';
import { internetMoves } from './internet_play';

/** The game in the internet café: a teacher looks for students who play there, and brings them to the school. */
export class SchoolInternetSys {
    @listenModify(InterNetBarStateC)
    @write(InterNetBarStateC, InterNetBarC, InternetPrizeCmdC)
    interNetBatGameStateChange(
        _event: ModifyEvent,
        _world: unknown,
        [{ data: game }, { data: board }, { data: prize }]: [
            Single<InterNetBarStateC>,
            Single<InterNetBarC>,
            Single<InternetPrizeCmdC>,
        ],
    ) {
        if (!game.teaId) return;
        if (game.game_state === 'start') {
            Object.assign(board, new InterNetBarC(), { teaId: game.teaId });
            const [row, column] = [randomInt(0, 3), randomInt(0, 3)];
            board.currIdx = [row, column];
            board.cardList[row][column] = board.teather;
            return;
        }
        game.teaId = undefined;
        prize.info = { teacher: '', exp: 0, students: board.addStuNum };
    }

    @listenModify(OpenInternetCardCmdC)
    @read(OpenInternetCardCmdC)
    @write(InterNetBarC, InternetShowCmdC)
    openInternetCard(
        _event: ModifyEvent,
        [{ data: command }]: [Single<OpenInternetCardCmdC>],
        [{ data: board }, { data: show }]: [Single<InterNetBarC>, Single<InternetShowCmdC>],
    ) {
        if (!command.info) return;
        const { idx, state } = command.info;
        const answer = internetMoves[state](board, idx);
        if (answer !== undefined) show.changeCardState(answer);
    }

    @listenModify(InternetPrizeCmdC)
    @read(InternetPrizeCmdC, PreferbEntytyIndex)
    @write(NpcCreateCmdC, [Entity, NpcAttrC])
    givePrize(
        _event: ModifyEvent,
        [{ data: prize }, { data: index }]: [Single<InternetPrizeCmdC>, Single<PreferbEntytyIndex>],
        [{ data: creation }, attributes]: [Single<NpcCreateCmdC>, Multi<NpcAttrC>],
    ) {
        if (!prize.info) return;
        const { teacher, exp, students } = prize.info;
        const own = attributes.get(index.getEntryByUname(teacher) ?? 0);
        own?.setAttr('exp', (own.getAttr<number>('exp') ?? 0) + exp);
        for (let i = 0; i < students; i++) creation.createNpc('go_enrolment', NpcType.stu);
    }
}
