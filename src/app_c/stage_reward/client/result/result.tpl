<div class="backdrop center">
    <div w-class="panel" class="column pop">
        {{if it.isRight}}<img src="ad_shine" w-class="light" class="turn" />{{end}}
        <div w-class="sheet"></div>
        <div w-class="ribbon" class="center"><span class="on_red" w-class="title">{{it2.title}}</span></div>
        {{if it.type === 'doze_off'}}
        <img src="mod_student01_head" w-class="head" />
        <span class="text" w-class="words">这下世界都安静下来了!</span>
        {{else}}
        <div w-class="frame" class="center">
            {{if it.findPic}}
            <img src="{{it.findPic}}" w-class="thing" class="beat" />
            {{else}}
            <img src="mod_student03_head" w-class="head answer" />
            {{end}}
        </div>
        <div w-class="verdict" class="row center">
            {{if it.name}}
            <span class="number" w-class="name">{{it.name}}</span>
            {{else}}
            <img src="{{it.isRight ? 'result_icon_gou' : 'result_icon_cha'}}" w-class="mark" />
            <span class="number" w-class="{{it.isRight ? 'name right' : 'name wrong'}}">{{it.isRight ? '回答正确' : '回答错误'}}</span>
            {{end}}
        </div>
        {{end}}
        <div w-class="prize" class="row center">
            <img src="tb_money" w-class="icon" />
            <span class="number" w-class="amount">{{it.money}}</span>
            {{if it.stars}}<img src="star" w-class="icon star" />{{end}}
        </div>
        <app_c-btn-btnbg id="ad" w-class="button" btnname="{{it.adLoadOk ? 'zybth_dismissal_yellow' : 'office_upgrade_grey'}}" txt="2倍收益" iconname="ad_icon_video" fontSize="{{46}}" readonly="{{!it.adLoadOk}}" ev-click="watchAd"></app_c-btn-btnbg>
        <app_c-btn-btnbg id="get" w-class="button get" btnname="zybth_upgrade" txt="直接收下" fontSize="{{46}}" showTips="{{it.showTip}}" rotate="{{135}}" ev-click="getReward"></app_c-btn-btnbg>
    </div>
</div>
