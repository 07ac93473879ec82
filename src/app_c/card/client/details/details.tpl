<div class="cover center">
    <app_c-close-close ev-closePage="ok"></app_c-close-close>
    <div w-class="panel" class="column pop" on-tap="ok">
        <div class="row">
            <div w-class="place">
                <img src="{{'card_biankuang' + it.bgimg}}" class="card_frame" w-class="{{it.level ? '' : 'unknown'}}" />
                <img src="{{it.imgname}}" class="card_face" w-class="{{it.level ? '' : 'unknown'}}" />
                {{if !it.level}}<img src="chubei_icon_lock" w-class="lock" />{{end}}
            </div>
            <div w-class="about">
                <span class="title" w-class="name">{{it.name}}</span>
                <div w-class="quality" class="center"><span class="on_blue" w-class="quality_text">{{it.quality}}</span></div>
                <div w-class="bar" class="center">
                    <div w-class="fill" style="width: {{it2.barWidth}}px"></div>
                    <span class="number">{{it.currnum}}/{{it.maxnum}}</span>
                </div>
            </div>
        </div>
        <div w-class="box effect">
            <div class="row">
                <span class="number" w-class="head">LEVEL {{it.level}}</span>
                {{if it.buff !== '0' && it.buff !== ''}}
                <img src="tb_money" w-class="{{it.level ? 'coin' : 'coin unknown'}}" /><span class="number" w-class="gain">+{{it.buff}}</span>
                {{end}}
            </div>
            <span class="text" w-class="des">{{it.des}}</span>
        </div>
        <div w-class="box" class="row">
            <img src="{{it.level ? 'clock' : 'chubei_icon_lock'}}" w-class="clock" />
            <span class="text" w-class="when">可用开始时间</span><span class="number" w-class="head">{{it.time}}</span>
        </div>
    </div>
</div>
