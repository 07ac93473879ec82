<div class="cover center" w-class="ground" on-tap="closePage">
    <div id="body" w-class="body">
        <img src="{{it2.portrait}}" w-class="head" />
        <div w-class="bubble">
            <app_a-widget-runs-runs w-class="words" runs="{{it2.runs}}" size="{{44}}" line="{{68}}"></app_a-widget-runs-runs>
        </div>
        {{if it.fingerTip}}
        <div w-class="finger">
            <app_c-red_dot-arrowTips-arrowTips></app_c-red_dot-arrowTips-arrowTips>
        </div>
        {{end}}
    </div>
</div>
