<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div id="content" w-class="panel" class="column pop">
        <div w-class="ribbon" class="center"><span class="on_blue" w-class="title">{{it2.isSearch ? '寻找失物' : '考考校长'}}</span></div>
        <div w-class="clock" class="row">
            <img src="zytb_time_tb" w-class="hand" />
            <span w-class="time">{{it.timer}}</span>
        </div>
        <div w-class="ask" class="row">
            <img src="mod_student03_head" w-class="head" />
            <div w-class="speech" class="center"><span class="text" w-class="words">{{it.desc}}</span></div>
        </div>
        {{if it2.isSearch}}
        <div w-class="thing" class="center"><img src="{{it.findPic}}" w-class="picture" class="beat" /></div>
        <span class="text" w-class="hint">单击场景提示寻找哦~</span>
        {{else}}
        {{for i, option of it.options}}
        <div id="chooseBtn{{i}}" class="button_yellow" w-class="option" on-down="down('chooseBtn{{i}}')" on-up="up('chooseBtn{{i}}')" on-tap="chooseAnswer({{i}})"><span class="on_yellow" w-class="answer">{{option}}</span></div>
        {{end}}
        {{end}}
    </div>
    {{if it.showBlank}}
    <div w-class="beside" on-tap="closePage"><app_c-red_dot-arrowTips-arrowTips style="transform: rotate(255deg)"></app_c-red_dot-arrowTips-arrowTips></div>
    {{end}}
</div>
