<div w-class="flyers">
    <img src="tb_chuandan" w-class="icon" />
    {{if !it.flyAd}}<div class="shake" w-class="bubble"><span w-class="bubble_text">招募学生</span></div>{{end}}
    {{if it.timer}}<div w-class="time"><span w-class="time_text">{{it.timer.startsWith('00:') ? it.timer.slice(3) : it.timer}}</span></div>{{end}}
    <div w-class="badge"><span w-class="count">{{it.isNumFalse ? 0 : it.flyersNum}}</span></div>
    {{if it.showTips}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow"></app_c-red_dot-arrowTips-arrowTips>{{end}}
</div>
