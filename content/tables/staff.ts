import { npc_preformed_basis } from 'app_b/cfg/npc_preformed_cfg/npc_preformed.struct';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { skillCfg } from 'app_b/cfg/skill/skillCfg.struct';
import { cookCfg, financeCfg, subjectCfg } from 'app_b/cfg/subject/subject.struct';
import { teacherLevelCfg } from 'app_b/cfg/teacherLevelCfg/teacherLevelCfg.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { HIRED, people } from 'content/prefabs/people';
import { rows } from './rows';

/** A candidate. `wage` is per game hour, `weight` the relative chance to be offered, `adWeight` that after an ad. */
type Offer = [id: number, name: string, price: number, wage: number, skill: number, weight: number, adWeight: number];

/**
 * The id's second digit is the number of stars, and the portrait is named after the id. Teachers start with one star
 * whatever their `starLevel`: see `firstStars`.
 */
const offer = ([id, name, needMoney, pay, skill, weight, adWeight]: Offer) => ({
    id,
    name,
    needMoney,
    pay,
    skill: skill ? [skill] : [],
    weight,
    adWeight,
    image: `staff_${id}`,
    starLevel: Number(String(id)[1]),
});

/** Knowledge and management are equal, so that every screen shows the number that counts in class. */
const teacher = (know: number, add: number, given: Offer, des: string) => ({
    ...offer(given),
    des,
    know,
    admin: know,
    knowAdd: add,
    adminAdd: add,
});

const teachers = rows(
    subjectCfg,
    [
        teacher(18, 1, [92001, '冯小圆', 250, 3, 101001, 10, 2], '解方程比拆快递还快。'),
        teacher(22, 1, [93012, '林诗诗', 300, 3, 101004, 0, 0], '连点名都押韵。'),
        teacher(18, 1, [92002, '毛一一', 200, 2, 101007, 0, 0], '口袋里总有一百个“为什么”。'),
        teacher(14, 1, [91001, '杜小满', 150, 2, 0, 10, 0], '第一天上班，紧张得把粉笔当成了奶片。'),
        teacher(14, 1, [91002, '高飞飞', 100, 3, 0, 10, 0], '声音很大，黑板听了都发抖。'),
        teacher(15, 1, [91003, '白果果', 200, 3, 0, 10, 0], '批作业会画小红花，一画就是一整朵。'),
        teacher(18, 1, [92003, '方正', 600, 4, 101001, 10, 4], '走路都走直角。'),
        teacher(18, 1, [92004, '温如玉', 600, 4, 101004, 10, 4], '讲故事时，连苍蝇都坐下来听。'),
        teacher(19, 1, [92005, '乐多多', 800, 5, 101007, 10, 4], '他的课没有人想下课。'),
        teacher(23, 1, [93001, '罗辑', 2000, 7, 101003, 8, 10], '吃面之前先证明面是热的。'),
        teacher(23, 1, [93002, '柳三月', 2000, 7, 101006, 8, 10], '看见落叶要作诗，扫地的阿姨很着急。'),
        teacher(24, 1, [93003, '钱多思', 2500, 8, 101007, 8, 10], '想法比头发还多，头发也不少。'),
        teacher(29, 2, [94001, '祖小冲', 6000, 14, 101002, 4, 10], '能把圆周率唱成儿歌。'),
        teacher(29, 2, [94002, '苏小坡', 6000, 14, 101005, 4, 10], '爱写诗，更爱红烧肉。'),
        teacher(30, 2, [94003, '百晓声', 8000, 16, 101009, 3, 10], '问什么都知道，除了钥匙放在哪儿。'),
        teacher(37, 2, [95001, '孔小圣', 20000, 28, 101008, 1, 6], '有学生三千，都还记得他的生日。'),
        teacher(40, 2, [95002, '艾因斯', 30000, 32, 101009, 1, 6], '头发会自己思考。'),
        teacher(40, 2, [95003, '诸葛亮亮', 40000, 24, 101008, 1, 6], '扇子一摇，连小测验都变简单了。'),
    ],
    { order: 0 },
);

const clerk = (given: Offer, des: string) => ({ ...offer(given), des });

const clerks = rows(
    financeCfg,
    [
        clerk([83001, '算盘珠珠', 200, 2, 102001, 0, 0], '收学费像翻书一样快，从不多收一颗糖。'),
        clerk([82001, '金小账', 1500, 5, 102002, 10, 10], '他夸学校的时候，家长都想再读一遍小学。'),
        clerk([82002, '毛毛角', 300, 2, 0, 10, 2], '地上的一角钱，他隔三条街都看得见。'),
        clerk([81001, '慢慢来', 100, 3, 0, 10, 0], '数钱要数三遍，第四遍是因为忘了。'),
        clerk([84001, '元宝宝', 4000, 3, 102002, 4, 10], '笑一笑，账本就自己平了。'),
        clerk([84002, '闪电姐', 3000, 1, 102001, 4, 10], '话还没说完，收据已经在你手里了。'),
    ],
    { order: 0, registrationTime: 0 },
);

const cooks = rows(
    cookCfg,
    [
        clerk([72001, '胖大勺', 300, 2, 0, 0, 0], '舀菜从来不手抖。'),
        clerk([72002, '甜甜婶', 800, 6, 103002, 10, 10], '她做的番茄炒蛋，连汤汁都要抢。'),
        clerk([72003, '铁锅哥', 1200, 8, 0, 10, 4], '颠锅时锅比他先出名。'),
        clerk([71001, '小焦', 300, 10, 0, 10, 0], '菜有一点焦，心是热的。'),
        clerk([73001, '面点王', 3000, 5, 0, 6, 10], '包子褶子数得出十八道，道道一样。'),
        clerk([74001, '神厨老米', 8000, 4, 103002, 3, 10], '皇帝请他做饭，他说先给孩子们打完。'),
    ],
    { order: 0, cookingTime: 0 },
);

/**
 * `parameter` is the probability that a skill succeeds. A bonus for lessons stays after the first success, so its
 * probability determines how soon it begins.
 */
const skills = rows(
    skillCfg,
    [
        {
            id: 101001,
            skillName: '数学基础',
            des: '本班数学成绩 +3',
            subType: ['Math'],
            value: 3,
            parameter: 1,
            eventName: 'fundamentalsOfMathematics',
        },
        {
            id: 101002,
            skillName: '数学逻辑',
            des: '本班数学成绩加上班主任知识的 30%',
            subType: ['Math'],
            value: 0.3,
            parameter: 1,
            eventName: 'mathematicalLogic',
        },
        {
            id: 101003,
            skillName: '证明高手',
            des: '本班数学成绩 +25%',
            subType: ['Math'],
            value: 0.25,
            parameter: 1,
            eventName: 'proofTheory',
        },
        {
            id: 101004,
            skillName: '文学基础',
            des: '本班语文成绩 +3',
            subType: ['Chinese'],
            value: 3,
            parameter: 1,
            eventName: 'theBasisOfLiterature',
        },
        {
            id: 101005,
            skillName: '妙语连珠',
            des: '本班语文成绩加上班主任知识的 30%',
            subType: ['Chinese'],
            value: 0.3,
            parameter: 1,
            eventName: 'literaryTheory',
        },
        {
            id: 101006,
            skillName: '诗情画意',
            des: '本班语文成绩 +25%',
            subType: ['Chinese'],
            value: 0.25,
            parameter: 1,
            eventName: 'aestheticsOfLiteratureAndArt',
        },
        {
            id: 101007,
            skillName: '脑洞大开',
            des: '本班语文、数学成绩都 +2',
            subType: ['Chinese', 'Math'],
            value: 2,
            parameter: 1,
            eventName: 'haveAnAgileImagination',
        },
        {
            id: 101008,
            skillName: '学习有方',
            des: '本班语文、数学成绩都加上班主任知识的 25%',
            subType: ['Chinese', 'Math'],
            value: 0.25,
            parameter: 1,
            eventName: 'successInLearning',
        },
        {
            id: 101009,
            skillName: '学富五车',
            des: '本班语文、数学成绩都 +25%',
            subType: ['Chinese', 'Math'],
            value: 0.25,
            parameter: 1,
            eventName: 'beWealthyInKnowledge',
        },
        {
            id: 101010,
            skillName: '鹰眼',
            des: '谁打瞌睡，一眼就知道',
            subType: ['Chinese', 'Math'],
            value: 0,
            parameter: 0.5,
            eventName: 'hawkEye',
        },
        {
            id: 101011,
            skillName: '眼疾手快',
            des: '谁想翻墙，先看见老师的微笑',
            subType: ['Chinese', 'Math'],
            value: 0,
            parameter: 0.5,
            eventName: 'quickWithTheirHands',
        },
        {
            id: 102001,
            skillName: '手脚麻利',
            des: '报名缴费快四分之一',
            subType: [],
            value: 0.25,
            parameter: 1,
            eventName: 'ableAndEfficient',
        },
        {
            id: 102002,
            skillName: '名校名师',
            des: '每份学费多收 10 金币',
            subType: [],
            value: 10,
            parameter: 1,
            eventName: 'famousSchoolAndTeacher',
        },
        {
            id: 103001,
            skillName: '熟能生巧',
            des: '越炒越快',
            subType: [],
            value: 0.25,
            parameter: 1,
            eventName: 'skillComesFromPractice',
        },
        {
            id: 103002,
            skillName: '美味佳肴',
            des: '每份饭多赚 2 金币',
            subType: [],
            value: 2,
            parameter: 1,
            eventName: 'deliciousFood',
        },
    ],
    { skillType: 0, order: 0, jobType: 0, addType: 0 },
);

const levels = rows(
    teacherLevelCfg,
    [30, 40, 50, 60, 80, 100, 120, 150, 200, 0].map((exp, i) => ({ level: i + 1, exp })),
);

const jobs = rows(
    RecruitCfg,
    [
        {
            id: 1,
            name: '老师',
            des: '没有老师，黑板只好自己发呆。',
            limit: 12,
            salary: 4,
            npcType: NpcType.tea,
            initState: 'go_processing_jobs',
            // There may be two teachers for each match, so the pattern must match the classrooms but not their
            // furniture.
            beforeRoom: '^school01\\$cla0[1-6]$',
            duty: ['上课教知识', '当班主任'],
        },
        {
            id: 2,
            name: '厨师',
            des: '肚子咕咕叫，谁也听不进课。',
            limit: 3,
            salary: 5,
            npcType: NpcType.che,
            initState: 'go_kitchen',
            beforeRoom: 'school01$can01',
            duty: ['做午饭和晚饭', '让大家吃饱'],
        },
        {
            id: 3,
            name: '财务',
            des: '有人收学费，学校才有钱买粉笔。',
            limit: 1,
            salary: 2,
            npcType: NpcType.fin,
            initState: 'go_counter',
            beforeRoom: 'school01$fin01',
            duty: ['给新生办入学', '收学费'],
        },
        {
            id: 4,
            name: '保安',
            des: '大门有我，放心。',
            limit: 0,
            salary: 0,
            npcType: NpcType.gua,
            initState: '',
            beforeRoom: 'school01$gua01',
            duty: ['看大门', '和猫聊天'],
        },
    ],
    { cost: 0, photo: '' },
);

const bodies = (npcType: number) =>
    people.filter((person) => person.npcType === npcType && !person.id.startsWith(HIRED)).map(({ id }) => id);

/** Possible prefabs and the behaviour tree, by type of character. */
const characters = rows(
    npc_preformed_basis,
    (
        [
            [NpcType.tea, 'teacher'],
            [NpcType.che, 'chef'],
            [NpcType.fin, 'finance'],
            [NpcType.dep, 'dep_director'],
            [NpcType.pol, 'pol_director'],
            [NpcType.rew, 'give_money'],
            [NpcType.tru, 'tru_chef'],
            [NpcType.par, 'stu_parent'],
            [NpcType.stu, 'student'],
        ] as const
    ).map(([npcType, beheaviorName], i) => ({ id: i + 1, npcType, pidList: bodies(npcType), beheaviorName })),
);

export const staffTables = [teachers, clerks, cooks, skills, levels, jobs, characters];
