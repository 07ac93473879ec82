<div w-class="place" on-down="down()" on-up="up" on-tap="click">
    <div w-class="{{it2.layer}}">
        <div w-class="{{'block ' + it.color}}"></div>
        <img src="{{it.icon}}" w-class="icon" />
        <span w-class="{{'label on_' + it.color}}" style="font-size: {{it.text.length > 2 ? 37 : 40}}px">{{it.text}}</span>
    </div>
    {{if it2.wasLocked}}
    <div w-class="{{it.locked ? 'layer grey shown' : 'layer grey hidden'}}">
        <div w-class="block off"></div>
        <img src="{{it.icon}}" w-class="icon" />
        <span w-class="label on_off" style="font-size: {{it.text.length > 2 ? 37 : 40}}px">{{it.text}}</span>
    </div>
    <img src="zybtn_icon_lock" w-class="{{!it.locked ? 'lock hidden' : it.isLater ? 'lock later' : 'lock falling'}}" />
    {{end}}
    {{if it.npcRedPoint}}<app_c-red_dot-client-red_dot w-class="badge"></app_c-red_dot-client-red_dot>{{end}}
    {{if it.showTips}}
    <div w-class="pointer"><app_c-red_dot-arrowTips-arrowTips w-class="finger"></app_c-red_dot-arrowTips-arrowTips></div>
    {{end}}
</div>
