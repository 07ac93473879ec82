{{let block = it2.block}}
{{let face = block && 'button_' + block}}
{{let label = block ? 'on_' + block : 'title'}}
{{let color = it.fontColor}}
{{let stroke = it.strokeSize ? it.strokeSize + 'px ' + (it.strokeColor || '#ad5e28') : undefined}}
<div class="{{face}}" w-class="btn" on-down="down({{!!it.readonly}})" on-up="up" on-tap="click">
    {{if !block && it.btnname}}<img src="{{it.btnname}}" w-class="picture" />{{end}}
    <div class="{{it.row ? 'row center' : 'column center'}}">
        <div class="row center">
            {{if it.iconname}}<img src="{{it.iconname}}" w-class="{{it.iconSize ? '' : 'icon'}}" style="margin-right: {{it.right || 12}}px" />{{end}}
            {{if it.txt}}<span class="{{label}}" style="font-size: {{it.fontSize || 42}}px; color: {{color}}; text-stroke: {{stroke}}; letter-spacing: {{it.spacing || 0}}px; width: {{it.wid}}">{{it.txt}}</span>{{end}}
        </div>
        {{if it.needMoney && it.needMoney !== -1}}
        <div class="row center">
            <img src="tb_money" w-class="{{it.row ? 'coin beside' : 'coin'}}" />
            <span class="{{label}}" style="font-size: {{it.row ? it.fontSize || 42 : 34}}px">{{it.needMoney}}</span>
        </div>
        {{end}}
        {{if it.annotation}}<span class="{{label}}" style="font-size: 28px; color: {{color}}; text-stroke: {{stroke}}; letter-spacing: {{it.spacing || 0}}px">{{it.des}}</span>{{end}}
    </div>
    {{if it.showTips}}
    <div w-class="pointer {{it.isdelayPointer ? 'late' : 'soon'}}" style="left: {{it.leftTips === undefined ? 20 : it.leftTips}}%; top: {{it.topTips === undefined ? 10 : it.topTips}}%">
        <app_c-red_dot-arrowTips-arrowTips style="transform: rotate({{it.rotate === undefined ? 255 : it.rotate}}deg)"></app_c-red_dot-arrowTips-arrowTips>
    </div>
    {{end}}
    {{if it.npcRedPoint}}<app_c-red_dot-client-red_dot></app_c-red_dot-client-red_dot>{{end}}
</div>
