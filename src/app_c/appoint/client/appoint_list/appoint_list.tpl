<div class="cover below">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div class="page slide" w-class="panel">
        <div class="ribbon"><span class="on_blue">任命</span></div>
        <div w-class="post">
            <div w-class="place">
                <app_c-npc_card-npc_card w-class="current" info="{{it.currTea}}" showSub="{{true}}"></app_c-npc_card-npc_card>
            </div>
            <div w-class="about">
                <span class="title" w-class="post_name">{{it2.post.name}}</span>
                {{if it.currTea}}
                <span class="number" w-class="name">{{it.currTea.name}}</span>
                {{if it.sub === 'Master'}}
                <span class="text" w-class="gift">{{it2.post.gift}}</span>
                <span class="text" w-class="skill">{{it.currTea.skillInfo || '没有任何技能'}}</span>
                {{else}}
                <div w-class="score" class="row">
                    <img src="{{it.sub === 'Math' ? 'abacus' : 'lesson'}}" w-class="subject" />
                    <span class="text">{{it2.post.gift}}</span><span class="number" w-class="know">+{{it.currTea.know}}</span>
                </div>
                {{end}}
                {{else}}
                <span class="text" w-class="skill">选一位老师</span>
                {{end}}
                <div w-class="buttons">
                    <app_c-btn-btnbg w-class="button" btnname="{{it.currId ? 'zybth_dismissa_red' : 'office_upgrade_grey'}}" txt="换下" fontSize="{{50}}" ev-click="appoint(false)"></app_c-btn-btnbg>
                    <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="任命" fontSize="{{50}}" showTips="{{it.newbieAppointStep === 3}}" rotate="{{0}}" topTips="{{85}}" leftTips="{{50}}" ev-click="appoint(true)"></app_c-btn-btnbg>
                </div>
            </div>
        </div>
        <span class="title" w-class="heading">我的老师</span>
        {{if it.info.length}}
        <div scroll_path="y" w-class="list" style="height: {{it2.height}}px">
            <div w-class="lines">
                {{for i, line of it2.lines}}
                <div w-did="{{i}}" w-class="line">
                    {{for one of line}}
                    <div w-did="{{one.index}}" w-class="cell" on-tap="switch({{one.index}})">
                        {{if one.card}}
                        <app_c-npc_card-npc_card w-class="card" info="{{one.card}}" select="{{one.index === it.select}}" showSub="{{true}}" isMash="{{it.sub === 'Master' ? '' : one.card.subject}}"></app_c-npc_card-npc_card>
                        {{end}}
                        {{if one.index === 0 && (it.isNewbie || it.isMidEaxmNewbie) && it.newbieAppointStep === 1}}
                        <app_c-red_dot-arrowTips-arrowTips w-class="arrow"></app_c-red_dot-arrowTips-arrowTips>
                        {{end}}
                    </div>
                    {{end}}
                </div>
                {{end}}
            </div>
        </div>
        {{else}}
        <div w-class="empty" class="column center">
            <img src="teacher" w-class="nobody" />
            <span class="text" w-class="call">{{it.sub === 'Master' ? '班主任由任课老师担任，请先任命任课老师' : '还没有老师哦,赶快去招募吧~'}}</span>
            <app_c-btn-btnbg w-class="go" btnname="zybth_dismissal_yellow" txt="{{it.sub === 'Master' ? '前往任命' : '招聘老师'}}" fontSize="{{50}}" ev-click="{{it.sub === 'Master' ? 'closePage' : 'recruitTea'}}"></app_c-btn-btnbg>
        </div>
        {{end}}
        <span class="text" w-class="note">老师职务需要点击任命才能生效</span>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
    {{if it.showSkill}}
    <div class="cover center" w-class="veil">
        <div w-class="lesson" class="column" on-tap="clickSkill">
            <span class="title">{{it2.post.gift}}</span>
            <span class="text" w-class="lesson_text">{{it.sub === 'Master' ? it.currTea.skillInfo || '没有任何技能' : '+' + it.currTea.know}}</span>
            {{if it.sub === 'Master' && it.newbieAppointStep === 2}}
            <app_c-red_dot-arrowTips-arrowTips w-class="lesson_arrow"></app_c-red_dot-arrowTips-arrowTips>
            {{end}}
        </div>
    </div>
    {{end}}
</div>
