<div class="cover" w-class="sky">
    <img src="bg" class="cover" style="object-fit: cover" />
    <div id="content" class="cover column">
        <img src="{{it.logo}}" w-class="logo" />
        <div w-class="lower" class="column">
            {{if it.failure}}
            <div w-class="message" class="column">
                <span class="text" w-class="failure">{{it.failure}}</span>
                <div class="button_green" w-class="again" on-tap="again"><span class="on_green">再试一次</span></div>
            </div>
            {{else}}
            <div w-class="bar">
                <div w-class="groove"><div w-class="fill" style="width: {{Math.max(it.progressed, 0)}}%"></div></div>
                <img src="jiazai_bg" w-class="frame" />
                <div w-class="runner" style="left: {{it.progressed}}%"><img src="runAnim" /></div>
            </div>
            <span w-class="hint">{{it.txt}}</span>
            {{end}}
        </div>
        <div w-class="notice" class="column">
            <span w-class="line">抵制不良游戏，拒绝盗版游戏。注意自我保护，谨防受骗上当。</span>
            <span w-class="line">适度游戏益脑，沉迷游戏伤身。合理安排时间，享受健康生活。</span>
        </div>
    </div>
</div>
