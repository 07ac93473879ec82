<div class="cover below">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div class="page slide">
        <div class="ribbon"><span class="on_blue">选择老师</span></div>
        <div w-class="head">
            <div w-class="count" class="row"><span class="text" w-class="word">已选</span><span class="number" w-class="number">{{it.selectedIdxs.length}}/3</span><span class="text" w-class="word">人</span></div>
        </div>
        <span class="text" w-class="hint">派遣老师外校学习可获得大量经验，更有概率带回书籍哦~</span>
        <div w-class="teachers">
            <div w-class="heading"><img src="xuanze_icon_biaoqian" w-class="label" /><span class="title" w-class="label_text">当前老师属性:</span></div>
            <div scroll_path="y" w-class="list"><div class="column">
                {{for i, line of it2.lines}}
                <div w-did="{{i}}" w-class="line">
                    {{for place of line}}
                    <div w-did="{{place.index}}" w-class="cell" on-tap="selectTea({{place.index}})">
                        {{if place.card}}
                        <app_c-school_competition-client-user_card-user_card w-class="card" val="{{place.card}}" showState="{{true}}" showSub="{{true}}" selectedIdxs="{{it.selectedIdxs.includes(place.index)}}"></app_c-school_competition-client-user_card-user_card>
                        {{end}}
                    </div>
                    {{end}}
                </div>
                {{end}}
            </div></div>
        </div>
        <app_c-btn-btnbg id="outStudyBtn" w-class="go" btnname="zybth_dismissal_yellow" txt="外出学习" fontSize="{{54}}" ev-click="outStudy"></app_c-btn-btnbg>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
