<div class="person">
    <div class="person_frame ground_{{it.image.slice(-1) % 4 || 0}}"><img src="{{it.image}}" class="person_photo" /></div>
    <div class="person_name"><span class="on_red" style="font-size: {{it.name.length > 5 ? 30 : 36}}px">{{it.name}}</span></div>
    <div class="row">
        {{for star of [1, 2, 3, 4, 5]}}<img src="{{star <= it.starlevel ? 'chubei_icon_star' : 'chubei_icon_star2'}}" class="person_star" />{{end}}
    </div>
    {{if it2.isTeacher}}
    <div class="person_lines">
        {{if it.subject}}<span class="person_line">{{it.subject === 'Chinese' ? '语文' : '数学'}}</span>{{end}}
        {{if it.isMaster}}<span class="person_line">{{it.classIdx}}班·班主任</span>{{end}}
    </div>
    <div w-class="level" class="center"><span class="on_blue" w-class="level_text">lv.{{it.level}}</span></div>
    {{if !it.subject}}<app_c-red_dot-client-red_dot></app_c-red_dot-client-red_dot>{{end}}
    {{end}}
</div>
