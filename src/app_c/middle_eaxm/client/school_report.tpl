{{let subject = it.showGrade === 1 ? 'chinese' : 'math'}}
<div class="cover center">
    <app_c-close-close ev-closePage="closeByTap"></app_c-close-close>
    <div id="content" w-class="content" class="column">
        <div w-class="paper">
            <div w-class="head">
                <div w-class="cell"><span w-class="subject">班级</span></div>
                <div w-class="cell"><span w-class="subject">语文</span></div>
                <div w-class="cell"><span w-class="subject">数学</span></div>
            </div>
            <div w-class="table">
                {{for i of [0, 1, 2, 3, 4, 5, 6]}}
                <app_c-table-line-line w-did="{{'h' + i}}">{ "width": 701, "height": 4, "left": 0, "top": {{80 * i}}, "color": "#968165" }</app_c-table-line-line>
                {{end}}
                {{for x of [233, 466]}}
                <app_c-table-line-line w-did="{{'v' + x}}">{ "width": 4, "height": 480, "left": {{x}}, "top": 0, "color": "#968165" }</app_c-table-line-line>
                {{end}}
                {{for i, row of it.trs}}
                <app_c-table-item-item w-did="{{row.class_name}}" style="position: absolute; left: 0px; top: {{80 * i}}px">{ "value": {{row}} }</app_c-table-item-item>
                {{end}}
            </div>
        </div>
        <div w-class="total">
            <span w-class="total_name">全校总成绩：</span>
            <span class="text" w-class="total_text">语文：</span><span w-class="points">{{it.chinese.toFixed(2)}}</span><span class="text" w-class="total_text">分</span>
        </div>
        <div w-class="total last">
            <span class="text" w-class="total_text">数学：</span><span w-class="points">{{it.math.toFixed(2)}}</span><span class="text" w-class="total_text">分</span>
        </div>
        <span w-class="note">{{'备注：以上分数均为平均分数。' + (it.isMid ? '(测验前两天成绩)' : '')}}</span>
        {{if it.showGrade}}
        <div w-class="overlay">
            <div w-class="dim"></div>
            <div w-class="{{it.showGrade === 1 ? 'column chinese' : 'column math'}}" on-tap="tapColumn">
                <div w-class="cell"><span w-class="subject">{{it.showGrade === 1 ? '语文' : '数学'}}</span></div>
                {{for row of it.trs}}
                <div w-did="{{row.class_name}}" w-class="cell">
                    <span w-class="number">{{row[subject]}}</span><img src="{{'testpinfen_icon_' + row[subject + '_level']}}" w-class="grade" />
                </div>
                {{end}}
            </div>
            {{if it.showGrade === 2}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow"></app_c-red_dot-arrowTips-arrowTips>{{end}}
        </div>
        {{end}}
        <div w-class="ribbon" class="center"><span class="on_blue" w-class="title">{{'期' + (it.isMid ? '中' : '末') + '考试成绩单'}}</span></div>
        {{if !it.isLed}}<span w-class="hint">点击任意空白位置关闭</span>{{end}}
    </div>
</div>
