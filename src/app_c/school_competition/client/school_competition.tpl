<div class="cover below">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div class="page slide">
        <img src="jinsai_biaoti" w-class="trophy" />
        <div class="ribbon"><span class="on_blue">教师竞赛</span></div>
        {{for i, name of ['选择竞赛等级', '战报']}}
        {{let isOn = it.selectedTab === i}}
        <div w-did="{{i}}" w-class="{{isOn ? 'tab chosen' : 'tab'}}" class="center" style="left: {{i ? 506 : 42}}px" on-tap="selectTab({{i}})"><span class="{{isOn ? 'on_blue' : 'title'}}" w-class="label">{{name}}</span></div>
        {{end}}
        <div w-class="page">
            {{if it.selectedTab === 0}}
            <div scroll_path="y" w-class="list" w-did="levels"><div class="column">
                {{for i, level of it.competitionCfg}}
                {{let isOpen = i < it2.openLevels}}
                <div w-did="{{i}}" w-class="level">
                    <img src="{{'jinsai_icon_' + level.icon}}" w-class="icon" />
                    <span class="title" w-class="name">{{level.name}}竞赛</span>
                    <app_c-btn-btnbg id="{{'goFightBtn' + i}}" w-class="go" btnname="{{isOpen ? 'zybth_upgrade' : 'office_upgrade_grey'}}" txt="{{isOpen ? '去竞赛' : '未解锁'}}" fontSize="{{46}}" ev-click="goFight({{i}})"></app_c-btn-btnbg>
                </div>
                {{end}}
            </div></div>
            {{else}}
            <div scroll_path="y" w-class="list" w-did="reports"><div class="column">
                {{for i, report of it.competitionResInfo}}
                <div w-did="{{i}}" w-class="report">
                    <div w-class="head">
                        <span class="title" w-class="which">{{report.level}}竞赛——{{report.school}}</span>
                        <img src="{{'zhanbao_icon_' + (report.isWin ? 'shengli' : 'shibai')}}" w-class="result" />
                    </div>
                    <div w-class="line"></div>
                    <div w-class="teams">
                        {{for side of [0, 1]}}
                        <div w-did="{{side}}" w-class="{{side ? 'team red' : 'team blue'}}">
                            {{for member of report.teaList.slice(3 * side, 3 * side + 3)}}
                            <div w-class="member">
                                <div w-class="face"><img src="{{member.icon}}" w-class="photo" /></div>
                                <span class="{{side ? 'on_red' : 'on_blue'}}" w-class="who">{{it2.short(member.name)}}</span>
                            </div>
                            {{end}}
                        </div>
                        {{end}}
                    </div>
                    <app_c-btn-btnbg id="{{'goDetailBtn' + i}}" w-class="detail" btnname="db_close_blue" txt="查看详情" fontSize="{{40}}" ev-click="showDetail({{i}})"></app_c-btn-btnbg>
                </div>
                {{end}}
            </div></div>
            {{end}}
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
