<div class="cover center" w-class="ground" on-tap="clickHere">
    <div w-class="box">
        <div w-class="model"><img src="js_kaixin" w-class="person" /></div>
        <div w-class="panel">
            <span class="title" w-class="heading">考试评分</span>
            <div w-class="levels">
                {{for i, one of it.levels}}
                <div w-class="{{i % 2 ? 'level e2_item2' : 'level e2_item1'}}">
                    <img src="{{'testpinfen_icon_' + one.level}}" w-class="grade" />
                    <span class="text" w-class="meaning">{{one.desc}}</span>
                </div>
                {{end}}
            </div>
            <app_a-widget-runs-runs w-class="words" runs="{{it.contents}}" size="{{40}}" line="{{62}}"></app_a-widget-runs-runs>
            <img src="tb_yindao" w-class="hint" />
        </div>
    </div>
</div>
