<div class="cover below">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div class="page slide">
        <img src="jinsai_biaoti" w-class="trophy" />
        <div class="ribbon"><span class="on_blue">({{it.comName}})选择竞赛关卡</span></div>
        <div scroll_path="y" w-class="list"><div class="column">
            {{for i, stage of it.competitionStageCfg}}
            <div w-did="{{i}}" w-class="stage">
                <div w-class="number" class="center"><span class="on_blue" w-class="count">{{stage}}</span></div>
                {{for j, one of it.teaInfo}}
                <div w-did="{{j}}" w-class="place" on-tap="showTea({{j}})">
                    <app_c-school_competition-client-user_card-user_card w-class="card" val="{{one}}" showLevel="{{true}}" showName="{{true}}"></app_c-school_competition-client-user_card-user_card>
                </div>
                {{end}}
                <app_c-btn-btnbg id="{{'goChallengeBtn' + i}}" w-class="go" btnname="{{stage > 5 ? 'office_upgrade_grey' : 'zybth_upgrade'}}" txt="挑战" fontSize="{{50}}" annotation="{{true}}" des="{{it2.opponent + stage}}" ev-click="goChallenge({{i}})"></app_c-btn-btnbg>
            </div>
            {{end}}
        </div></div>
        <div w-class="chances">
            <div w-class="chance" class="contest_box">
                <div class="row"><span class="text" w-class="fact">今日免费刷新次数：</span><span class="number" w-class="fact">1/3</span></div>
                <div w-class="refresh" class="row"><img src="tb_money" w-class="coin" /><span class="on_yellow" w-class="price">1500 刷新</span></div>
            </div>
            <div w-class="chance" class="contest_box">
                <div class="row"><img src="jinsai_shijian" w-class="clock" /><span class="text" w-class="fact">下次恢复：02:00:00</span></div>
                <div class="row" w-class="tries">
                    <span class="text" w-class="fact">剩余挑战次数：</span><span class="number" w-class="fact">3/5</span>
                    <img src="plus" w-class="more" />
                </div>
            </div>
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
