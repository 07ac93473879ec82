<div class="cover column" w-class="arena">
    <div w-class="half red"></div>
    <div w-class="half blue"></div>
    <img src="light" w-class="light" class="turn" />
    {{for i, side of it2.sides}}
    <div w-did="{{i}}" w-class="{{side.color + '_row'}}">
        {{for place of [0, 1, 2]}}
        <div w-did="{{place}}" w-class="{{'card ' + side.color + '_card'}}" class="column">
            <div w-class="window"><img src="mod_teacher01" w-class="figure" /></div>
            <div w-class="{{'level ' + side.color + '_level'}}" class="center"><span class="{{'on_' + side.color}}" w-class="level_text">lv.52</span></div>
            <span class="{{'on_' + side.color}}" w-class="name">{{side.name}}</span>
            <div class="row">
                {{for star of [1, 2, 3, 4, 5]}}<img src="{{star <= 3 ? 'chubei_icon_star' : 'chubei_icon_star2'}}" w-class="star" />{{end}}
            </div>
        </div>
        {{end}}
    </div>
    {{if i === 0}}<span w-did="versus" w-class="versus" class="beat">VS</span>{{end}}
    {{end}}
    <div w-class="bar">
        <div w-class="edge"></div>
        <div w-class="countdown" class="row"><img src="jinsai_shijian" w-class="clock" /><span w-class="time">竞赛倒计时：01 : 00</span></div>
        <app_c-close-close widget="psd-imgmap" content="zybth_unselected" ev-closePage="closePage"></app_c-close-close>
    </div>
</div>
