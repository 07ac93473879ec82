<div class="cover below">
    <app_c-close-close isGradients="{{true}}"></app_c-close-close>
    <div id="panel" class="page" w-class="panel" on-tap="closePage">
        <div class="ribbon"><span class="on_blue">日程</span></div>
        <div w-class="header">
            <img src="calendar" w-class="header_icon" />
            <span w-class="header_text">本学期第</span><span w-class="header_text number">{{it.currentDay}}</span><span w-class="header_text">天</span>
            <div w-class="space"></div>
            <img src="alarm" w-class="header_icon" />
            <span w-class="header_text number">{{it.currentTimeS}}</span>
        </div>
        {{for i, item of it.scheduleList}}
        <div w-did="{{i}}" w-class="running">
            <img src="{{item.imgname + '_white'}}" w-class="icon" />
            <span w-class="title">{{item.title}}</span>
            <span w-class="time">{{item.timefirst + '-' + item.timeend}}</span>
            <div w-class="groove"></div>
            <div w-class="fill" style="width: {{Math.round(830 * Math.min(1, it.progress[i]))}}px"></div>
        </div>
        {{end}}
        <span w-class="label">安排</span>
        <app_c-timeinfo-client-progressive-progressive w-class="list" style="height: {{1010 - 183 * it.scheduleList.length}}px">{
            "schedule": {{it.schedule}}, "scroll": {{it.scheduleList.length ? it.scheduleList[0].id - 1 : 0}}
        }</app_c-timeinfo-client-progressive-progressive>
        {{if it.showTips}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow"></app_c-red_dot-arrowTips-arrowTips>{{end}}
    </div>
</div>
