<div class="cover center">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    {{if it.title}}
    <div id="panel" w-class="panel" class="column">
        <div w-class="ribbon" class="row center">
            <img src="office_icon_office" w-class="badge" />
            <span class="on_blue" w-class="name">{{it.title}}</span>
        </div>
        <div w-class="about">
            <div w-class="frame" class="center"><img src="{{it.photo}}" w-class="photo" /></div>
            <span class="text" w-class="des">{{it.des}}</span>
        </div>
        <div w-class="boxes">
            {{for box of [{ head: '增加:', lines: it.add }, { head: '需要:', lines: it.req }]}}
            <div w-class="box">
                <span class="number" w-class="head">{{box.head}}</span>
                {{for line of box.lines}}
                <div w-class="line" class="row">
                    <img src="{{line.img}}" w-class="icon" />
                    <span class="text" w-class="{{line.isMissing ? 'words missing' : 'words'}}">{{line.txt}}</span>
                </div>
                {{end}}
            </div>
            {{end}}
        </div>
        <app_c-btn-btnbg w-class="build" btnname="{{it.isUnlock ? 'zybth_upgrade' : 'office_upgrade_grey'}}" txt="建造" row="{{true}}" fontSize="{{54}}" needMoney="{{it.needmoney}}" showTips="{{!!(it.newbieTip || it.taskTips)}}" rotate="{{0}}" leftTips="{{50}}" topTips="{{85}}" ev-click="click"></app_c-btn-btnbg>
    </div>
    {{end}}
</div>
