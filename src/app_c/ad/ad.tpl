<div w-class="ad">
    <div w-class="face">
        <img src="tb_money" w-class="coin" />
        {{if it.timer}}
        <app_c-widget-countdown-countdown time="{{it.timer}}" w-class="time"></app_c-widget-countdown-countdown>
        {{else}}
        <span w-class="times">X2</span>
        <img src="zy_icon_video" w-class="video" />
        {{end}}
    </div>
</div>
