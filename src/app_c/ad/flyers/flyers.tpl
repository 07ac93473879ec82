<div w-class="flyers">
    <img src="tb_chuandan" w-class="icon" />
    {{if !it.flyAd}}<div class="shake" w-class="bubble"><span w-class="bubble_text">招募学生</span></div>{{end}}
    {{if it.timer}}<app_c-widget-countdown-countdown time="{{it.timer}}" w-class="time"></app_c-widget-countdown-countdown>{{end}}
    <div w-class="badge"><span w-class="count">{{it.isNumFalse ? 0 : it.flyersNum}}</span></div>
    {{if it.showTips}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow"></app_c-red_dot-arrowTips-arrowTips>{{end}}
</div>
