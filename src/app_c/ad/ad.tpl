<div w-class="ad">
    <div w-class="face">
        <img src="tb_money" w-class="coin" />
        <span w-class="times">X2</span>
        <img src="zy_icon_video" w-class="video" />
        {{if it.timer}}<div w-class="time"><span w-class="time_text">{{it.timer.startsWith('00:') ? it.timer.slice(3) : it.timer}}</span></div>{{end}}
    </div>
</div>
