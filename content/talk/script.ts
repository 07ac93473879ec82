export type Mood = 'kaixin' | 'weixiao' | 'zhengchang' | 'shengqi';

/** A line of dialogue. `event` names what the guide does when the player continues. */
export type Line = [mood: Mood, words: string, event?: string];

/** The secretary's lines by group. Highlighted words are in brackets. */
export const script: Record<number, Line[]> = {
    // The first guide. Its last group also begins the exam guide.
    100000: [
        ['kaixin', '校长！您终于来了！我是您的[秘书小乐]。'],
        ['weixiao', '这是您的小学：一间教室、一只猫，还有一个很大的梦想。'],
        ['zhengchang', '孩子们马上就到，可是还没有人给他们报名。去[财务室]看看吧！', 'goMoveFin'],
    ],
    101000: [
        ['zhengchang', '瞧，桌子空着，算盘都长蜘蛛网了。'],
        ['kaixin', '我们请一位[财务]吧！点这里。', 'goGetFin'],
    ],
    125000: [['weixiao', '[算盘珠珠]数钱又快又准，而且从不多收一颗糖。就请她吧！']],
    102000: [
        ['kaixin', '太好了！她已经把蜘蛛请出去了。'],
        ['zhengchang', '可是……谁来上课呢？我只会讲笑话。去[办公室]看看！', 'goOffice'],
    ],
    103000: [
        ['zhengchang', '办公室里静悄悄的，只听见挂钟滴答响。它可不会教语文。'],
        ['kaixin', '请一位[老师]来吧！', 'goGetTeacher'],
    ],
    122000: [['weixiao', '中间那位[林诗诗]老师，连点名都押韵！']],
    127000: [
        ['kaixin', '欢迎林老师！'],
        ['weixiao', '现在给她安排一个班：让她教[一班的语文]。', 'goAopTea'],
    ],
    126000: [['weixiao', '点一下[语文老师]的位置，把林老师放上去。']],
    128000: [['weixiao', '就是她！请选[林老师]。']],
    104000: [['kaixin', '听，脚步声！第一位学生来了，他跑得鞋带都追不上。', 'goEnterShcool']],
    105000: [['weixiao', '他要先去财务室[报名]，交了学费就是我们的学生啦。', 'goRegShcool']],
    106000: [['kaixin', '报名成功！现在他要去[教室]找自己的座位。', 'goEnterClass']],
    107000: [
        ['shengqi', '等等……教室里没有课桌！他总不能坐在书包上。'],
        ['weixiao', '快，点一下[一班教室]，给他买一张课桌！', 'goBuildFacilities1'],
    ],
    108000: [
        ['kaixin', '有课桌啦！他笑得比方糖还甜。'],
        ['zhengchang', '不过跑了那么远，嘴巴好干。点他头上的[气泡]，装一台饮水机吧。', 'goBuildFacilities3'],
    ],
    109000: [
        ['kaixin', '咕咚咕咚！学生舒服了，每小时的[补贴]也会变多。'],
        ['weixiao', '咦，校门口又有脚步声！我们去看看是谁。', 'goFollowStu2'],
    ],
    111000: [
        ['kaixin', '两张课桌，两个好朋友！'],
        ['weixiao', '一天里要做什么，都写在[日程]里。点开看看吧。', 'goTimelineShow'],
    ],
    112000: [['weixiao', '上课、吃饭、玩耍、睡觉，一样也不少。看完就[合上]它吧。', 'goCloseTimeshow']],
    113000: [
        ['zhengchang', '咕噜噜——这是什么声音？'],
        ['weixiao', '是他的肚子！点一下他头上的[气泡]，听听他想说什么。', 'goClickBubble'],
    ],
    114000: [
        ['shengqi', '糟糕，我们忘了盖食堂！'],
        ['kaixin', '没关系，有校长在。点这块牌子，盖一座[食堂]！', 'goBuildKitchen'],
    ],
    115000: [
        ['kaixin', '好漂亮的食堂！锅也有了，勺也有了……'],
        ['weixiao', '就差一位会用它们的[厨师]。', 'goWatchCooking'],
    ],
    123000: [['weixiao', '[胖大勺]师傅舀菜从来不手抖，快请他来！']],
    116000: [
        ['kaixin', '闻到了吗？番茄炒蛋！'],
        ['weixiao', '开饭啦！去看看谁跑得最快。', 'goFollowStu2ToCan'],
    ],
    117000: [
        ['zhengchang', '他在食堂转了三圈……原来没有餐桌。'],
        ['weixiao', '点他头上的[气泡]，添一张餐桌吧。', 'goClickBubble2'],
    ],
    118000: [
        ['kaixin', '吃得真香，连饭盒都想舔。'],
        ['zhengchang', '校长，校门口来了一位[神秘客人]，她的包鼓鼓的！', 'goSchoolGate'],
    ],
    119000: [
        ['kaixin', '是赞助人！她说，这里的笑声从街角就听得见。'],
        ['weixiao', '点一下右边的[金币]，收下她的心意吧。', 'goClickMoneyNpc'],
    ],
    120000: [
        ['kaixin', '今天您做得太棒了，校长！连猫都鼓掌了。'],
        ['weixiao', '放学、晚饭、关灯，都交给我。闭上眼睛，[一、二、三]——', 'goSkipNight'],
    ],
    121000: [
        ['kaixin', '八张课桌，整整齐齐！一班满员啦！'],
        ['weixiao', '对了，今天是[期中考试]，我们去看看。', 'goEaxm'],
    ],

    // The mid-term exam.
    150000: [['weixiao', '点右边的[学士帽]，就可以开考。别紧张，考试的不是您。', 'goClickMidEaxm']],
    151000: [
        ['kaixin', '哇，都是孩子们一笔一画写出来的！'],
        ['weixiao', '先看[语文]。', 'goShowChinese'],
    ],
    152000: [['kaixin', '语文有成绩啦！点这里，看看[等级]是怎么算的。', 'goIntroRate']],
    153000: [['weixiao', '老师懂得越多，成绩就越好。再看看[数学]……', 'goShowMath']],
    154000: [
        ['shengqi', '呀，数学是零蛋！因为……我们没有数学老师。'],
        ['weixiao', '马上请一位！第二位[毛一一]老师，口袋里装满了“为什么”。', 'goGetMathTea'],
    ],
    155000: [['kaixin', '欢迎毛老师！给她安排[一班的数学]吧。', 'goAopTea']],
    156000: [['weixiao', '一班还缺一位[班主任]。班主任的技能，全班都受益！点[任命]吧。', 'goAopTea']],
    157000: [['weixiao', '请[林老师]来当吧！她记得每个孩子的生日。']],
    158000: [['weixiao', '这就是她的技能！点[任命]，一班就有班主任啦。']],
    159000: [['kaixin', '太好了！从现在起，学校就交给您啦，校长！', 'over']],

    // Tasks that students bring to the principal.
    130000: [
        ['weixiao', '有的学生会来请您帮忙。这一位丢了东西！'],
        ['kaixin', '记住它的样子，再点[空白处]，我们去找找看。', 'goClickBlank'],
    ],
    131000: [['weixiao', '东西就在这里。[点一下]，把它捡起来！', 'goCloseNewbie']],
    132000: [['kaixin', '找到了！他高兴得转了一个圈。收下您的[奖励]吧！', 'goGetEnergy']],
    133000: [['kaixin', '谢谢校长！集满五颗[星星]，您的绝招就准备好了。', 'over']],
    134000: [['weixiao', '以后看到头上有气泡的学生，记得点一点哦。', 'over']],

    // A plant for the classroom, and the flyers.
    135000: [['weixiao', '教室里放一盆[绿植]，大家的心情就会变好。', 'goClickFlower']],
    136000: [
        ['kaixin', '校长，这是我们的[传单]，我画了一整晚！'],
        ['weixiao', '收下它们，就能去请更多小朋友来上学。', 'goClickFlyAd'],
    ],
    137000: [['kaixin', '校门口来了一位[家长]！我们去找她。', 'goFolllowParent']],
    138000: [['weixiao', '点一下她，微笑，递上[传单]。', 'goCloseNewbie']],
    139000: [['kaixin', '成功啦！传单会慢慢变多，记得常常去发。', 'over']],

    // The library.
    160000: [
        ['weixiao', '嘘……您听见了吗？'],
        ['zhengchang', '有人在小声说：好想看书呀。'],
        ['kaixin', '原来是晚自习的小朋友们，课本都翻烂了。'],
        ['kaixin', '我们盖一座[图书馆]吧！今天工人叔叔不收钱。', 'goLibrary'],
    ],
    161000: [['kaixin', '图书馆开门啦！第一位小读者已经在跑了。', 'goStuMoveToLibrary']],
    162000: [
        ['zhengchang', '可是……书架上全是旧课本，连飞蛾都看睡着了。'],
        ['weixiao', '点下面的[图书馆]，去挑一本新书。', 'goBookIcon'],
    ],
    163000: [['weixiao', '第一本最有趣：[小狐狸借月亮]。点它！', 'goBookDetail']],
    164000: [['kaixin', '这一本[免费]送给学校。收下吧！', 'goBookCollect']],
    165000: [['kaixin', '新书上架！看看谁来借它。', 'goShowStuBorrowBook']],
    166000: [
        ['weixiao', '他看得多认真呀。'],
        ['kaixin', '书里的狐狸也在看他呢。'],
        ['weixiao', '书越多，大家就越爱来。'],
        ['kaixin', '以后想看什么书，孩子们会告诉您的！', 'libraryOver'],
    ],
    167000: [['weixiao', '晚安，图书馆。', 'over']],
};
