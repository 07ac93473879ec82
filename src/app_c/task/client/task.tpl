<div class="cover column center">
    <app_c-close-close on-tap="closePage"></app_c-close-close>
    <div id="panel" w-class="panel">
        <div w-class="sheet">
            <div w-class="about">
                <app_a-widget-runs-runs runs="{{it.desShow}}" size="44" line="68"></app_a-widget-runs-runs>
            </div>
            <div w-class="award">
                <span w-class="award_text">完成后可领取补贴</span>
                <img src="{{it.awardType === 2 ? 'tb_dimand' : 'tb_money'}}" w-class="coin" />
                <span w-class="amount">{{'+' + (it.award || 0)}}</span>
            </div>
            {{if it.complete}}
            <app_c-btn-btnbg w-class="button" on-tap="receive">{
                "btnname": "zybth_upgrade", "txt": "领取", "fontSize": 50, "showTips": {{!!it.newbieTip}}, "leftTips": 10, "topTips": 60, "rotate": 75
            }</app_c-btn-btnbg>
            {{else}}
            <app_c-btn-btnbg btnname="zybth_dismissa_red" txt="前往" fontSize="50" w-class="button" on-tap="taskGuio"></app_c-btn-btnbg>
            {{end}}
        </div>
        <div w-class="ribbon"><span class="on_blue" w-class="title">{{it.name}}</span></div>
    </div>
    <span w-class="hint">点击任意空白位置关闭</span>
</div>
