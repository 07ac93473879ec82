<div w-class="place" style="z-index: {{it.showRightPopbtn ? 99 : 1}}">
    <div class="{{it.mostof ? 'button_blue' : 'button_yellow'}}" w-class="button" on-tap="click">
        {{if it.mostof}}
        <img src="{{it.info}}" w-class="picture" />
        {{else}}
        <img src="principal" w-class="principal" />
        <img src="eyeglassesAnim" w-class="glasses" />
        {{end}}
        {{if !it.mostof && it.showLittleTip}}<img src="{{it.complete ? 'tb_carry_out' : 'tb_prompt'}}" w-class="mark" />{{end}}
        {{if it.time}}<app_c-widget-countdown-countdown time="{{it.time}}" w-class="time"></app_c-widget-countdown-countdown>{{end}}
    </div>
    {{if it.showRightPopbtn}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow"></app_c-red_dot-arrowTips-arrowTips>{{end}}
    {{if it.mask}}<div w-class="mask"></div>{{end}}
</div>
