{{let one = it.teaInfo[it.selectedIdx]}}
<div class="cover below">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div w-class="panel" class="contest_panel slide">
        <div class="ribbon"><span class="on_blue">选择老师</span></div>
        {{if it.teaInfo.length}}
        <div scroll_path="y" w-class="list" style="height: {{Math.min(it2.lines.length * 312, one ? 624 : 936)}}px"><div class="column">
            {{for i, line of it2.lines}}
            <div w-did="{{i}}" w-class="line">
                {{for place of line}}
                <div w-did="{{place.index}}" w-class="cell" on-tap="selectTea({{place.index}})">
                    {{if place.card}}
                    <app_c-school_competition-client-user_card-user_card w-class="card" val="{{place.card}}" showLevel="{{true}}" showState="{{true}}" showSub="{{true}}" showName="{{true}}" selectedIdxs="{{place.index === it.selectedIdx}}"></app_c-school_competition-client-user_card-user_card>
                    {{end}}
                </div>
                {{end}}
            </div>
            {{end}}
        </div></div>
        {{else}}
        <div w-class="nobody" class="column center">
            <img src="teacher" w-class="face" />
            <span class="text" w-class="words">没有别的老师可以上阵了</span>
        </div>
        {{end}}
        {{if one}}
        <div w-class="about">
            <div w-class="title" class="center"><span class="title">{{one.name}}</span></div>
            <div w-class="values">
                {{for name of it2.attributes}}
                <div w-did="{{name}}" w-class="value"><span class="text">{{name}}：</span><span class="number">1000</span></div>
                {{end}}
            </div>
            <div w-class="skills">
                <span class="title" w-class="heading">技能</span>
                {{for slot of [1, 2, 3]}}
                {{let isOpen = slot < 3 || one.level > 3}}
                <div w-did="{{slot}}" w-class="{{isOpen ? 'skill' : 'skill locked'}}" class="center">
                    <img src="{{!isOpen ? 'zhaopin_shichang_icon_suo' : slot === 1 && one.skillInfo ? 'book_212' : 'mendetail_skill_jiahao'}}" w-class="{{slot === 1 && one.skillInfo ? 'book' : 'mark'}}" />
                </div>
                {{end}}
                {{if one.skillInfo}}<div w-class="effect"><span class="text" w-class="words">效果：{{one.skillInfo}}</span></div>{{end}}
            </div>
        </div>
        {{end}}
        <app_c-btn-btnbg id="confirmBtnBtn" w-class="confirm" btnname="zybth_upgrade" txt="确认" fontSize="{{54}}" ev-click="confirmBtn"></app_c-btn-btnbg>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
