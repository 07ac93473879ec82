{{let one = it.teaInfo}}
<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div w-class="panel" class="contest_panel pop">
        <div w-class="top">
            <div w-class="place"><app_c-school_competition-client-user_card-user_card w-class="card" val="{{one}}"></app_c-school_competition-client-user_card-user_card></div>
            <div w-class="about">
                <div w-class="name" class="center"><span class="on_blue" w-class="name_text">{{one.name}}</span></div>
                <div w-class="box">
                    <div w-class="line"><span class="text">性格：</span><span class="number">温柔</span></div>
                    <div w-class="line"><span class="text">类型：</span><span class="number">平均型</span></div>
                    <div w-class="divider"></div>
                    <div w-class="line"><img src="chart" w-class="icon" /><span class="number">属性</span></div>
                    <div w-class="line"><span class="text">知识：</span><span class="number">1000</span></div>
                    <div w-class="line"><span class="text">管理：</span><span class="number">1000</span></div>
                </div>
            </div>
        </div>
        <div w-class="skills">
            <div w-class="heading" class="center"><span class="on_blue" w-class="name_text">技能</span></div>
            {{for slot of [1, 2, 3]}}<div w-did="{{slot}}" w-class="skill" class="center"><img src="mendetail_skill_jiahao" w-class="plus" /></div>{{end}}
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
