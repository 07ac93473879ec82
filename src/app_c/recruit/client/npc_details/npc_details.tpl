{{let one = it.currNpc}}
<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div w-class="panel" class="column pop">
        <div w-class="ribbon" class="center"><span class="on_blue">详情</span></div>
        <div w-class="person_row">
            <div w-class="place"><app_c-npc_card-npc_card w-class="card" info="{{one}}" showPay="{{true}}"></app_c-npc_card-npc_card></div>
            <div w-class="about">
                <span class="text">{{it2.role}}</span>
                <span class="title" w-class="name">{{one.name}}</span>
                <div w-class="box">
                    <span class="text">职业：{{it2.job}}</span>
                    {{if it2.isTeacher}}
                    <div class="row" w-class="values"><span class="text">知识：{{one.know}}</span><span class="text">管理：{{one.admin}}</span></div>
                    {{else}}
                    <span class="text" w-class="line">{{one.des}}</span>
                    {{end}}
                    <div w-class="divider"></div>
                    <span class="text" w-class="line skill">{{one.skillInfo ? '技能：' + one.skillInfo : '当前员工没有任何技能'}}</span>
                </div>
            </div>
        </div>
        <div w-class="buttons">
            <app_c-btn-btnbg w-class="button" btnname="zybth_dismissa_red" txt="解雇" fontSize="{{50}}" ev-click="dismiss"></app_c-btn-btnbg>
            {{if it2.isTeacher}}
            <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="任命" fontSize="{{50}}" ev-click="appoint"></app_c-btn-btnbg>
            {{end}}
        </div>
        <img src="close" w-class="close" on-tap="closePage" />
    </div>
</div>
