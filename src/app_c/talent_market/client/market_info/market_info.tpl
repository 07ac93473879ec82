{{let one = it.info}}
<div w-class="card" class="column">
    <div w-class="frame" class="ground_{{one.image.slice(-1) % 4}}"><img src="{{one.image}}" w-class="photo" /></div>
    <div w-class="name" class="center"><span class="on_red" style="font-size: {{one.name.length > 5 ? 32 : 40}}px">{{one.name}}</span></div>
    <div w-class="stars">
        {{for i of [0, 1, 2, 3, 4]}}<img src="{{i < one.level ? 'chubei_icon_star' : 'chubei_icon_star2'}}" w-class="star" />{{end}}
    </div>
    <div w-class="about">
        <span class="text" w-class="line">职业：{{one.type}}</span>
        {{if it2.isTeacher}}
        <div w-class="values"><span class="text" w-class="value">知识：{{one.chinese}}</span><span class="text" w-class="value">管理：{{one.math}}</span></div>
        {{else}}
        <span class="text" w-class="line">{{one.des}}</span>
        {{end}}
        <span class="text" w-class="line skill">技能：{{one.skill}}</span>
    </div>
    <div w-class="wage" class="row">
        <img src="tb_money" w-class="coin" />
        <span class="text">工资</span><span class="number" w-class="amount">{{one.pay}}/h</span>
    </div>
    <app_c-btn-btnbg id="btn" w-class="hire" btnname="zybth_upgrade" iconname="tb_money" right="{{8}}" txt="{{one.needMoney + ' 雇佣'}}" fontSize="{{one.needMoney > 9999 ? 34 : 39}}" showTips="{{it2.isLed && it2.isChoice}}" rotate="{{0}}" leftTips="{{50}}" topTips="{{75}}" ev-click="recruit"></app_c-btn-btnbg>
</div>
