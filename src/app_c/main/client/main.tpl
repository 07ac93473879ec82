{{let raised = it.showRightPopbtn || it.showAdBtn}}
{{let tips = it.bottomBtn[0].isTip || it.bottomBtn[1].isTip || it.libsIconAnim}}
{{%The buttons of the bottom row from left to right. A guide shows a copy of one, with isTip, at the same place.}}
{{let places = [
    { isShown: true, color: 'red', icon: 'zybtn_teacher', text: '员工', tap: 'bottomBtnClick(1)', isTip: it.bottomBtn[1].isTip, isNew: it.npcRedPoint, isLocked: it.lockBottomBtn, isLater: true },
    { isShown: true, color: 'green', icon: 'appoint', text: '任命', tap: 'bottomBtnClick(0)', isTip: it.bottomBtn[0].isTip, isNew: it.appointRedPoint, isLocked: it.lockBottomBtn },
    { isShown: it.libsIcon, id: 'libsIcon', color: 'purple', icon: 'tb_library', text: '图书馆', tap: 'openLibs', isTip: it.libsIconAnim, isArriving: it.libsIconAnim },
    { isShown: it.isNewbie && it.showCard, color: 'yellow', icon: 'zybth_card', text: '卡牌', tap: 'rightBtnClick(1)' },
    { isShown: it.isNewbie, color: 'teal', icon: 'zybtn_data', text: '数据', tap: 'rightBtnClick(0)' },
].filter((place) => place.isShown)}}
<div w-class="hud" isSendNextLayer="true">
    <div w-class="area" isSendNextLayer="true" style="left: {{it.left}}px; top: {{it.top}}px; width: {{it.width}}px; height: {{it.height}}px">
        <div id="top" w-class="group">
            <app_c-currency-client-gold-gold w-class="gold"></app_c-currency-client-gold-gold>
            <app_c-currency-client-income-income w-class="income"></app_c-currency-client-income-income>
            <app_c-student_info-student_info w-class="students"></app_c-student_info-student_info>
            <app_c-strategy-strategy w-class="book" on-tap="openStrategy"></app_c-strategy-strategy>
            {{if it.timeshow}}<app_c-school_state-school_state showTips="{{false}}" w-class="clock"></app_c-school_state-school_state>{{end}}
            {{if it.isNewbie}}
            <app_c-level_des-level-level w-class="level"></app_c-level_des-level-level>
            <app_c-school_state-mood-mood w-class="mood"></app_c-school_state-mood-mood>
            {{end}}
            <app_c-left_btn-left_btn w-class="news"></app_c-left_btn-left_btn>
        </div>

        <div id="bottom" w-class="bottom" isSendNextLayer="true">
            {{if it.isShowTask}}
            <div id="task" w-class="task" on-down="down('task')" on-up="up('task')" on-tap="checkTask">
                <app_c-task-client-task_btn-task_btn></app_c-task-client-task_btn-task_btn>
            </div>
            {{end}}
            <div id="flyesAd" w-class="flyers" on-down="down('flyesAd')" on-up="up('flyesAd')" on-tap="watchFlyersAD">
                <app_c-ad-flyers-flyers flyAd="{{it.flyAd || it.showTips === 4}}"></app_c-ad-flyers-flyers>
            </div>
            <div w-class="places">
                {{for place of places}}
                <place-place$ id="{{place.id}}" w-did="{{place.icon}}" color="{{place.color}}" icon="{{place.icon}}" text="{{place.text}}" npcRedPoint="{{place.isNew}}" locked="{{place.isLocked}}" isLater="{{place.isLater}}" w-class="{{place.isArriving ? 'arriving' : ''}}" on-tap="{{place.tap}}"></place-place$>
                {{end}}
            </div>
        </div>

        {{if raised}}<div w-class="mask"></div>{{end}}
        <div w-class="{{it.isAside ? 'offers aside' : 'offers'}}" style="z-index: {{raised ? 99 : 1}}">
            <app_c-right_popbtn-btn_box-btn_box ev-quesClick="quesClick"></app_c-right_popbtn-btn_box-btn_box>
            {{if it.isNewbie}}
            <div id="Ad" on-down="down('Ad')" on-up="up('Ad')" on-tap="watchAD"><app_c-ad-ad></app_c-ad-ad></div>
            {{end}}
        </div>
    </div>

    {{if tips || it.showTaskTips || (it.timeshow && it.isNewbieShow)}}
    <div w-class="{{it.isNewbieShow && it.showTips !== 3 ? 'overlay clear' : 'overlay dark'}}">
        <div w-class="area" style="left: {{it.left}}px; top: {{it.top}}px; width: {{it.width}}px; height: {{it.height}}px">
            {{if it.timeshow && it.isNewbieShow}}
            <app_c-school_state-school_state showTips="{{it.showTips === 3}}" w-class="clock" ev-showSche="showSche"></app_c-school_state-school_state>
            {{end}}
            {{if tips}}
            <div w-class="places copies">
                {{for place of places}}
                {{if place.isTip}}
                <place-place$ color="{{place.color}}" icon="{{place.icon}}" text="{{place.text}}" npcRedPoint="{{place.isNew}}" showTips="{{true}}" on-tap="{{place.tap}}"></place-place$>
                {{else}}<div w-class="gap"></div>{{end}}
                {{end}}
            </div>
            {{end}}
            {{if it.showTaskTips}}
            <div w-class="task copy" on-tap="checkTask" w-plugin='{"mod":"zu_common/ui/press"}'>
                <app_c-task-client-task_btn-task_btn></app_c-task-client-task_btn-task_btn>
                <app_c-red_dot-arrowTips-arrowTips w-class="finger"></app_c-red_dot-arrowTips-arrowTips>
            </div>
            {{end}}
        </div>
    </div>
    {{end}}
</div>
