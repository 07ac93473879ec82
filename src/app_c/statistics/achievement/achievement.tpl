<div w-class="results">
    <div w-class="level">
        <span w-class="heading">学校当前等级</span>
        {{if it.schoolLevel > 0}}
        <img src="{{'level' + it.schoolLevel}}" w-class="badge" />
        <span w-class="school">{{it.schoolName}}</span>
        <img src="home_icon_tishi" w-class="hint" on-tap="showLevelPage" />
        {{end}}
    </div>
    <span w-class="rule">{{it.isHighest ? '已经是最高等级啦！' : '达成2项条件即可升级学校等级!'}}</span>
    <div w-class="goal">
        <span w-class="goal_text">{{'全校总分：' + it.schoolKnow + '/' + it.nextLevelKnow}}</span>
        <div w-class="groove"><div w-class="fill" style="width: {{it2.bar(it.schoolKnow, it.nextLevelKnow)}}px"></div></div>
        {{if it.schoolKnow >= it.nextLevelKnow}}<img src="tb_check" w-class="reached" />{{end}}
    </div>
    <div w-class="goal">
        <span w-class="goal_text">{{'全校建设完成度：' + it.unlockLoad + '%/' + it.nextUnlock + '%'}}</span>
        <div w-class="groove"><div w-class="fill" style="width: {{it2.bar(it.unlockLoad, it.nextUnlock)}}px"></div></div>
        {{if it.unlockLoad >= it.nextUnlock}}<img src="tb_check" w-class="reached" />{{end}}
    </div>
    <div scroll_path="y" w-class="list">
        <div w-class="classes">
            {{for one of it.classKnow}}
            <div w-did="{{one.class}}" w-class="class">
                <span w-class="name">{{one.class + '班成绩'}}</span>
                <div w-class="marks">
                    <span w-class="mark">{{'语文：' + one.chinese + '分/课程'}}</span>
                    <span w-class="mark">{{'数学：' + one.math + '分/课程'}}</span>
                </div>
                <app_c-btn-btnbg btnname="zybth_upgrade" txt="任 命" fontSize="34" w-class="appoint" on-tap="appoint"></app_c-btn-btnbg>
            </div>
            {{end}}
        </div>
    </div>
    <span w-class="rule">提高任课老师属性可提高成绩</span>
</div>
