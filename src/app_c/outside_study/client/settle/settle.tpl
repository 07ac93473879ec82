<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    {{if !it.isOutsideStudy}}<img src="light" w-class="light" class="turn" />{{end}}
    <div class="contest_panel pop">
        {{if it.isOutsideStudy}}
        <div class="ribbon"><span class="on_blue">学习成果</span></div>
        {{elseif it.isWin}}
        <img src="shengli_biaoti" w-class="cup" />
        <img src="shengli_biaoti_star" w-class="cup_star" />
        {{end}}
        {{for n of [1, 2, 3]}}
        <div w-did="{{n}}" w-class="teacher">
            <div w-class="face"><img src="mod_student11_head" w-class="photo" /></div>
            <div w-class="about">
                <span class="title" w-class="name">我是老师{{n}}</span>
                <div w-class="bar" class="center"><div w-class="fill"></div><span class="number" w-class="gain">经验值+1000</span></div>
            </div>
            <div w-class="level" class="row"><span class="number" w-class="value">LV.13</span><img src="zhaobao_icon_arrow" w-class="arrow" /></div>
        </div>
        {{end}}
        <div w-class="rewards">
            <div w-class="flag" class="center"><span class="on_red" w-class="flag_text">获得了以下物品</span></div>
            {{for n of [1, 2, 3, 4]}}
            <div w-did="{{n}}" w-class="item">
                <img src="book_202" w-class="book" />
                <div w-class="count" class="center"><span class="on_yellow" w-class="count_text">23</span></div>
                <span class="text" w-class="book_name">10章算术</span>
            </div>
            {{end}}
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
