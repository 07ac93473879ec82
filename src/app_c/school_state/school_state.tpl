<div w-class="clock" on-tap="schedule" w-plugin='{"mod":"zu_common/ui/press"}'>
    <div w-class="plate"></div>
    <div w-class="groove">
        <div w-class="fill" style="width: {{Math.round(301 * Math.min(1, it.progress))}}px"></div>
    </div>
    <img src="{{it.currentSchedule ? it.currentSchedule.imgname + '_white' : 'zytb_time_tb'}}" id="icon" w-class="icon" />
    <span w-class="time">{{it.currentTimeS}}</span>
    <img src="zy_xiangqing" w-class="details" />
    {{if it.quicken}}<img src="quickAnim" w-class="quick" />{{end}}
    {{if it.isNight}}
    <div id="nightTips" w-class="night">
        <span w-class="night_text">夜晚没有收益</span>
    </div>
    {{end}}
    {{if it.showTips}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow"></app_c-red_dot-arrowTips-arrowTips>{{end}}
</div>
