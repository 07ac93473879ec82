{{let one = it.val}}
<div class="person">
    <div w-class="frame" class="ground_{{one.id % 4}}" style="height: {{it2.height}}px">
        {{if it2.isFigure}}
        <div w-class="window" style="height: {{it2.height + 60}}px"><img src="{{one.image}}" w-class="figure" /></div>
        {{else}}
        {{let photo = it2.photo}}
        <img src="{{one.image}}" w-class="photo" style="left: {{photo.left}}px; top: {{photo.top}}px; width: {{photo.size}}px; height: {{photo.size}}px" />
        {{end}}
    </div>
    {{if it.showName}}<div class="person_name"><span class="on_red" style="font-size: {{one.name.length > 5 ? 30 : 36}}px">{{one.name}}</span></div>{{end}}
    <div class="row" w-class="stars">
        {{for star of [1, 2, 3, 4, 5]}}<img src="{{star <= one.level ? 'chubei_icon_star' : 'chubei_icon_star2'}}" class="person_star" />{{end}}
    </div>
    {{if it.showSub}}
    <div class="person_lines">
        {{if one.classIdx}}<span class="person_line">{{one.classIdx}}班·{{one.isMaster ? '班主任' : it2.subject}}</span>{{end}}
        {{if one.isMaster}}<span class="person_line">{{it2.subject}}</span>{{end}}
    </div>
    {{end}}
    {{if it.showLevel}}<div w-class="level" class="center"><span class="on_blue" w-class="level_text">lv:{{one.level}}</span></div>{{end}}
    {{if it.showState}}<img src="{{'chubei_icon_' + (one.state === 'go_haveClass' ? 'xuexi' : 'jingsai')}}" w-class="state" />{{end}}
    {{if it.selectedIdxs}}<div w-class="layer" class="center"><img src="xuanze_icon_duigou" w-class="tick" /></div>{{end}}
</div>
