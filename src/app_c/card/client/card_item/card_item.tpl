{{let card = it.currcard}}
<div class="column" w-class="item">
    <img src="{{card.imgname}}" w-class="{{card.level ? 'card' : 'card unknown'}}" />
    <div w-class="bar" class="center">
        <div w-class="fill" style="width: {{it2.barWidth}}px"></div>
        <span class="number" w-class="count">{{card.currnum}}/{{card.maxnum}}</span>
    </div>
    {{if card.level}}
    <div w-class="level" class="center"><span class="on_red" w-class="digit">{{card.level}}</span></div>
    {{else}}
    <img src="chubei_icon_lock" w-class="lock" />
    {{end}}
</div>
