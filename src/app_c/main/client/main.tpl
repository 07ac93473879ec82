{{let raised = it.showRightPopbtn || it.showAdBtn}}
{{let tips = it.bottomBtn[0].isTip || it.bottomBtn[1].isTip || it.libsIconAnim}}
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
                <place-place$ color="red" icon="zybtn_teacher" text="员工" npcRedPoint="{{it.npcRedPoint}}" locked="{{it.lockBottomBtn}}" isLater="{{true}}" on-tap="bottomBtnClick(1)"></place-place$>
                <place-place$ color="green" icon="appoint" text="任命" npcRedPoint="{{it.appointRedPoint}}" locked="{{it.lockBottomBtn}}" on-tap="bottomBtnClick(0)"></place-place$>
                {{if it.libsIcon}}<place-place$ id="libsIcon" color="purple" icon="tb_library" text="图书馆" w-class="{{it.libsIconAnim ? 'arriving' : ''}}" on-tap="openLibs"></place-place$>{{end}}
                {{if it.isNewbie && it.showCard}}<place-place$ color="yellow" icon="zybth_card" text="卡牌" on-tap="rightBtnClick(1)"></place-place$>{{end}}
                {{if it.isNewbie}}<place-place$ color="teal" icon="zybtn_data" text="数据" on-tap="rightBtnClick(0)"></place-place$>{{end}}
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
                {{if it.bottomBtn[1].isTip}}
                <place-place$ color="red" icon="zybtn_teacher" text="员工" npcRedPoint="{{it.npcRedPoint}}" showTips="{{true}}" on-tap="bottomBtnClick(1)"></place-place$>
                {{else}}<div w-class="gap"></div>{{end}}
                {{if it.bottomBtn[0].isTip}}
                <place-place$ color="green" icon="appoint" text="任命" npcRedPoint="{{it.appointRedPoint}}" showTips="{{true}}" on-tap="bottomBtnClick(0)"></place-place$>
                {{else}}<div w-class="gap"></div>{{end}}
                {{if it.libsIconAnim}}
                <place-place$ color="purple" icon="tb_library" text="图书馆" showTips="{{true}}" on-tap="openLibs"></place-place$>
                {{elseif it.libsIcon}}<div w-class="gap"></div>{{end}}
                {{if it.isNewbie && it.showCard}}<div w-class="gap"></div>{{end}}
                {{if it.isNewbie}}<div w-class="gap"></div>{{end}}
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
