{{let book = it.val}}
<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div id="panel" w-class="panel" class="column">
        <div w-class="ribbon" class="center"><span class="on_blue" w-class="{{book.name.length > 9 ? 'name long' : 'name'}}">{{book.name}}</span></div>
        <div w-class="about">
            <div w-class="frame" class="center"><img src="{{it2.picture}}" w-class="picture" /></div>
            <div w-class="lines">
                <div class="row"><span class="text" w-class="line">学科：</span><span class="number" w-class="line">{{book.discipline}}</span></div>
                <span class="text" w-class="effect">1.效果：{{book.skill}}</span>
            </div>
        </div>
        {{if it.islock}}
        <div w-class="tip" class="row center"><img src="check" w-class="icon" /><span class="number" w-class="done">已收集</span></div>
        {{else}}
        <div w-class="{{it.isLockBook ? 'tip met' : 'tip'}}" class="row center">
            <img src="{{it.isLockBook ? 'check' : 'lock'}}" w-class="icon" />
            <span class="text" w-class="{{it.isLockBook ? 'line done' : 'line'}}">收集条件：{{it2.condition}}{{it.isLockBook ? '(条件达成)' : ''}}</span>
        </div>
        {{if it.isLockBook}}
        <app_c-btn-btnbg w-class="collect" btnname="zybth_upgrade" txt="{{book.collect_price ? '收集' : '免费收集'}}" row="{{true}}" fontSize="{{54}}" needMoney="{{book.collect_price}}" showTips="{{!!it.newbiePointer}}" rotate="{{0}}" leftTips="{{50}}" topTips="{{85}}" ev-click="collect"></app_c-btn-btnbg>
        {{end}}
        {{end}}
    </div>
</div>
