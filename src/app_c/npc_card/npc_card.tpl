{{let one = it.info}}
<div class="person">
    {{if one}}
    <div class="person_frame ground_{{one.image.slice(-1) % 4}}"><img src="{{one.image}}" class="person_photo" /></div>
    <div class="person_name"><span class="on_red" style="font-size: {{one.name.length > 5 ? 30 : 36}}px">{{one.name}}</span></div>
    <div class="row">
        {{for star of [1, 2, 3, 4, 5]}}<img src="{{star <= one.starLevel ? 'chubei_icon_star' : 'chubei_icon_star2'}}" class="person_star" />{{end}}
    </div>
    <div class="person_lines">
        {{if it.showPay}}<div class="row"><img src="tb_money" w-class="coin" /><span class="person_line">工资{{one.pay}}/h</span></div>{{end}}
        {{if it.showSub && one.subject}}<span class="person_line">{{one.classIdx}}班·{{one.subject === 'Chinese' ? '语文' : '数学'}}</span>{{end}}
        {{if it.showSub && one.isMaster}}<span class="person_line">{{one.classIdx}}班·班主任</span>{{end}}
    </div>
    {{if it.select}}
    <div w-class="layer" class="center"><img src="renmin2_icon_duigou" w-class="tick" /></div>
    {{elseif it.isMash}}
    <div w-class="layer"></div>
    {{end}}
    {{else}}
    <div w-class="place" class="center"><img src="chubei_icon_jiahao" w-class="plus" /></div>
    {{end}}
</div>
