{{let isDone = it.totalNum > 0 && it.nowNum >= it.totalNum}}
<div w-class="task">
    <div id="progress" w-class="plate">
        <div w-class="name_box"><span w-class="{{it.isRoll ? 'name roll' : 'name'}}">{{it.name}}</span></div>
        <span w-class="count">{{Math.max(0, it.nowNum) + '/' + it.totalNum}}</span>
        <div w-class="groove">
            {{if it2.ratio > 0}}<div w-class="fill" style="width: {{Math.round(344 * it2.ratio)}}px"></div>{{end}}
        </div>
    </div>
    <img src="zybth_task" w-class="icon" />
    {{if it.isGuide}}<img src="tipsEffectAnim" w-class="glow" />{{end}}
    <app_c-red_dot-client-red_dot task="{{isDone}}" w-class="{{isDone ? 'badge' : 'badge shaking'}}"></app_c-red_dot-client-red_dot>
</div>
