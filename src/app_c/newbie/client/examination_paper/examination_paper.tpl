<div class="cover center">
    <div class="backdrop"></div>
    <div w-class="paper">
        <div w-class="ribbon"><span class="on_blue" w-class="heading">期中考试试卷</span></div>
        <div w-class="block">
            <img src="kaikao_icon_wenjian" w-class="document" />
            <span class="text" w-class="subjects">语文：满分150分  数学：满分150分</span>
        </div>
        <div w-class="block prize">
            <span class="title" w-class="promise">成绩越好，奖励越高</span>
            <div class="row center">
                <img src="tb_money" w-class="coin" />
                <img src="kaikao_icon_jiahao" w-class="plus" />
                <span w-class="amount">1200</span>
            </div>
        </div>
        <div class="row" w-class="buttons">
            <div id="immediateEaxm" class="button_red" w-class="button" on-down="down('immediateEaxm')" on-up="up('immediateEaxm')" on-tap="startEaxm"><span class="on_red" w-class="label">立刻交卷</span></div>
            <div id="startEaxm" class="button_green" w-class="button" on-down="down('startEaxm')" on-up="up('startEaxm')" on-tap="startEaxm">
                <span class="on_green" w-class="label">开考</span>
                {{if it.showTips}}
                <div w-class="finger"><app_c-red_dot-arrowTips-arrowTips></app_c-red_dot-arrowTips-arrowTips></div>
                {{end}}
            </div>
        </div>
    </div>
</div>
