<div w-class="bar">
    <div class="row">
        <span class="number" w-class="head">完成度</span>
        <div w-class="groove">
            <div w-class="fill" style="width: {{it2.barWidth}}px">
                {{if it2.barWidth > 40}}<div w-class="light"></div>{{end}}
            </div>
        </div>
        <span class="number" w-class="percent">{{it.lockProcess}}%</span>
    </div>
    <span class="text" w-class="opening">开业时间：06:30AM</span>
    <div w-class="gains">
        {{for gain of it.totalAddition}}
        <div w-did="{{gain.state}}" w-class="gain" class="row">
            <img src="{{gain.img}}" w-class="icon" />
            <span class="text" w-class="kind">{{gain.title}}：</span>
            <span class="number">{{gain.num}}</span>
        </div>
        {{end}}
    </div>
    {{if it.title}}<div w-class="ribbon" class="center"><span class="on_blue">{{it.title}}</span></div>{{end}}
</div>
