<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div class="contest_panel pop">
        <div class="ribbon"><span class="on_blue">请配置我方队伍</span></div>
        <div w-class="team">
            {{for i of [0, 1, 2]}}
            {{let one = it.battleTeaInfo[i]}}
            <div w-did="{{i}}" w-class="slot" class="column">
                {{if one}}
                <div w-did="{{'teacher' + one.id}}" w-class="place" on-tap="showTea({{i}})">
                    <app_c-school_competition-client-user_card-user_card w-class="card" val="{{one}}" showLevel="{{true}}" showName="{{true}}"></app_c-school_competition-client-user_card-user_card>
                </div>
                <app_c-btn-btnbg id="{{'delTeaBtn' + i}}" w-class="remove" btnname="zybth_yichu" txt="移出" fontSize="{{40}}" ev-click="delTea({{i}})"></app_c-btn-btnbg>
                {{else}}
                <div w-did="free" id="{{'addTeaBtn' + i}}" w-class="free" class="center" on-down="down('{{'addTeaBtn' + i}}')" on-up="up('{{'addTeaBtn' + i}}')" on-tap="addTea({{i}})"><img src="chubei_icon_jiahao" w-class="plus" /></div>
                {{end}}
            </div>
            {{end}}
        </div>
        <div w-class="buttons">
            <app_c-btn-btnbg id="setTeamBtn" w-class="button" btnname="zybth_dismissa_red" txt="自动配置" fontSize="{{50}}" ev-click="setTeam"></app_c-btn-btnbg>
            <app_c-btn-btnbg id="confirmBattleBtn" w-class="button" btnname="zybth_dismissal_yellow" txt="确认出战" fontSize="{{50}}" ev-click="confirmBattle"></app_c-btn-btnbg>
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
