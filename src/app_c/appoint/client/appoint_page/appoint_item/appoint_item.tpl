{{let room = it.info}}
<div w-class="{{room.isLock ? 'room' : 'room missing'}}">
    <div w-class="title" class="center"><span class="{{room.isLock ? 'on_blue' : 'on_grey'}}" w-class="title_text">{{it.idx + 1}}班</span></div>
    {{if room.isLock}}
    <div w-class="students" class="row">
        <img src="tb_xueshengtubiao" w-class="student" />
        <span class="text">学生数量：</span><span class="number">{{room.stuNum}}/8</span>
    </div>
    <div w-class="posts">
        {{for one of it2.posts}}
        <div w-did="{{one.key}}" w-class="post" on-tap='appointTea("{{one.key}}", {{one.post.npcId || 0}})'>
            <div w-class="{{one.post.image ? 'frame held' : 'frame'}}" class="center">
                <img src="{{one.post.image || 'plus'}}" w-class="{{one.post.image ? 'face' : 'plus'}}" />
            </div>
            <div w-class="{{one.key === 'Master' ? 'label master' : 'label'}}" class="center"><span class="{{one.key === 'Master' ? 'on_yellow' : 'on_blue'}}" w-class="label_text">{{one.post.name}}</span></div>
            {{if !one.post.image}}<app_c-red_dot-client-red_dot></app_c-red_dot-client-red_dot>{{end}}
            {{if one.isPointed}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow" style="transform: rotate(180deg)"></app_c-red_dot-arrowTips-arrowTips>{{end}}
        </div>
        {{end}}
    </div>
    <div w-class="scores">
        {{for one of it2.scores}}
        <div w-did="{{one.name}}" w-class="score">
            <div class="row">
                <img src="{{one.icon}}" w-class="subject" />
                <span class="text">{{one.name}}成绩：</span><span class="number">+{{one.score}}</span>
            </div>
            {{if one.bonus}}
            <div class="row" w-class="bonus">
                <img src="tb_upgrade" w-class="up" />
                <span class="text" w-class="gain">{{one.name}}加成至+{{one.withBonus}}</span>
            </div>
            {{end}}
        </div>
        {{end}}
    </div>
    <div w-class="skill" class="row" on-tap="showSkill">
        <span class="text">班主任技能：</span>
        <span class="number" w-class="skill_name">{{room.skillName}}</span>
        <img src="question" w-class="about" />
    </div>
    {{else}}
    <div w-class="offer">
        <span class="text" w-class="call">赶快去创建新的班级吧</span>
        <div class="row">
            {{if room.before}}
            <img src="lock" w-class="lock" /><span class="text" w-class="before">先建{{room.before}}</span>
            {{else}}
            <img src="tb_money" w-class="coin" /><span class="number" w-class="price">{{room.price}}</span>
            {{end}}
        </div>
    </div>
    <app_c-btn-btnbg w-class="create" btnname="{{room.isCanLock ? 'zybth_upgrade' : 'office_upgrade_grey'}}" txt="创建教室" fontSize="{{54}}" readonly="{{!room.isCanLock}}" ev-click="unlock({{room.isCanLock}})"></app_c-btn-btnbg>
    {{end}}
</div>
