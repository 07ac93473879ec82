import { Widget } from 'zu_gui/widget/widget';

interface Props {
    btnText: string;
    content: [head: string, text: string, picture: string][];
}

/** Explains the internet café's game. */
export class RulePage extends Widget<Props> {
    override create() {
        super.create();
        this.props = {
            btnText: '确定',
            content: [
                ['找学生', '三个学生躲在牌下面。点老师旁边的牌，翻开看看！', 'mod_student02_head'],
                ['讲道理', '捣蛋鬼挡路时再点他一下。说服得多了，学生才敢出来。', 'wangbayouxi_card_1001'],
                ['看体力', '老师的红心和步数用完，就得回学校了。面包、热茶能恢复体力。', 'wangbayouxi_icon_taoxin'],
                ['找帮手', '教鞭、直尺长气势；老花镜、地道、滑板各有妙用。', 'wangbayouxi_card_1019'],
                ['见老板', '找得久了，老板会亲自出来。说服他，大家一起回家！', 'wangbayouxi_card_1002'],
                ['带回家', '找到的学生会来学校报名，老师也会长经验。', 'school'],
            ],
        };
    }

    close() {
        this.ok?.();
    }
}
