<div class="cover below">
    <app_c-close-close isGradients="{{true}}"></app_c-close-close>
    <div class="page slide">
        <div class="ribbon"><span class="on_blue">战斗详情</span></div>
        <div w-class="head">
            <span class="title" w-class="which">{{it.level}}竞赛——{{it.school}}</span>
            <img src="{{'zhanbao_icon_' + (it.isWin ? 'shengli' : 'shibai')}}" w-class="result" />
        </div>
        <div w-class="sums">
            <div w-class="titles"><span class="text" w-class="column_gain">获得经验值</span><span class="text" w-class="column_output">总输出</span></div>
            {{for n of [1, 2, 3]}}
            <div w-did="{{n}}" w-class="teacher">
                <div w-class="face"><img src="mod_student11_head1" w-class="photo" /></div>
                <div w-class="about">
                    <span class="title" w-class="name">我是名字</span>
                    <div class="row"><span class="text" w-class="level">LV.13</span><img src="zhaobao_icon_arrow" w-class="arrow" /><span class="text" w-class="level">LV.13</span></div>
                </div>
                <div w-class="value" class="center"><span class="number" w-class="amount">7456</span></div>
                <div w-class="value" class="center"><span class="number" w-class="amount">7456</span></div>
            </div>
            {{end}}
        </div>
        <div w-class="board" class="column">
            <span w-class="heading">———— 竞赛战报 ————</span>
            <div scroll_path="y" w-class="list"><div w-class="lines">
                <div w-class="start"><img src="zhanbao_icon_qizi" w-class="flag" /><span w-class="begin">比赛开始</span></div>
                {{for i, line of it.process}}
                <div w-did="{{i}}" w-class="line">
                    {{for j, part of line.text}}<span w-did="{{j}}" w-class="part" style="color: {{line.color[j]}}">{{part}}</span>{{end}}
                </div>
                {{end}}
            </div></div>
        </div>
        <app_c-btn-btnbg class="corner" btnname="zybth_unselected" ev-click="closePage"></app_c-btn-btnbg>
    </div>
</div>
