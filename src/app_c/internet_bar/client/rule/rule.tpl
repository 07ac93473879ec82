<div class="cover center">
    <div class="backdrop" on-tap="close"></div>
    <div class="cafe_panel pop">
        <div class="cafe_ribbon"><span class="on_blue">玩法规则</span></div>
        <div scroll_path="y" w-class="list"><div class="column">
            {{for i, rule of it.content}}
            <div w-did="{{i}}" w-class="rule" class="row">
                <img src="{{rule[2]}}" w-class="picture" />
                <div w-class="words"><span class="title" w-class="head">{{rule[0]}}</span><span class="text" w-class="line">{{rule[1]}}</span></div>
            </div>
            {{end}}
        </div></div>
        <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="{{it.btnText}}" fontSize="{{42}}" ev-click="close"></app_c-btn-btnbg>
    </div>
</div>
