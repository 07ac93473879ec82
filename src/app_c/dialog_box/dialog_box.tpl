{{let look = it2.look}}
{{let isFree = it2.showTips}}
<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div id="panel" w-class="panel" class="column pop">
        {{if look.hasTitle}}
        <img src="ad_shine" w-class="shine" class="turn" />
        <img src="ad_money" w-class="heap" />
        <div w-class="sheet tall"></div>
        <div w-class="ribbon" class="center"><span class="on_red" w-class="title">限时奖励</span></div>
        {{else}}
        <div w-class="sheet"></div>
        {{end}}
        <div w-class="reward" class="row center">
            {{if look.isIncome}}<span w-class="income">收入</span>{{end}}
            <img src="{{look.icon}}" w-class="icon" />
            <span class="number" w-class="amount">{{look.label || it.reward}}</span>
        </div>
        <span class="text" w-class="note">{{look.note}}</span>
        <app_c-btn-btnbg w-class="button" btnname="{{it2.isActive && !it.timer ? 'zybth_dismissal_yellow' : 'office_upgrade_grey'}}" txt="{{isFree ? '领取奖励' : look.button}}" iconname="{{isFree ? '' : look.buttonIcon}}" fontSize="{{42}}" fontColor="{{it2.isActive && !it.timer ? '#6e210c' : '#ffffff'}}" readonly="{{!it2.isActive}}" showTips="{{isFree || it2.clickBubble}}" rotate="{{0}}" leftTips="{{50}}" topTips="{{85}}" ev-click="receive"></app_c-btn-btnbg>
        {{if it.timer}}<span class="number" w-class="rest">{{it.timer}}</span>{{end}}
        {{if !it2.isLocked}}<span class="title" w-class="hint">点击任意空白位置关闭</span>{{end}}
    </div>
</div>
