<div class="cover">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div class="safe" style="left: {{it.left}}px; top: {{it.top}}px; width: {{it.width}}px; height: {{it.height}}px">
        <app_c-currency-client-gold-gold w-class="gold"></app_c-currency-client-gold-gold>
        <app_c-currency-client-income-income w-class="income"></app_c-currency-client-income-income>
        <div class="stage">
            <div w-class="{{it.pageIdx === 1 ? 'tab left chosen' : 'tab left'}}" on-tap="switchPage(1)">
                <span w-class="{{it.pageIdx === 1 ? 'tab_text on' : 'tab_text'}}">建设</span>
            </div>
            <div w-class="{{it.pageIdx === 2 ? 'tab right chosen' : 'tab right'}}" on-tap="switchPage(2)">
                <span w-class="{{it.pageIdx === 2 ? 'tab_text on' : 'tab_text'}}">成绩</span>
            </div>
            <div w-class="panel">
                {{if it.pageIdx === 1}}
                <div scroll_path="y" w-class="list">
                    <div w-class="items">
                        <div w-class="money">
                            <div w-class="hourly">
                                <div w-class="line"><span class="text">每小时收益</span><img src="tongji_icon_plus_lv" w-class="sign" /><span w-class="amount">{{it.income}}</span></div>
                                <div w-class="line"><span class="text">每小时工资</span><img src="tongji_icon_jianhao_hong" w-class="sign" /><span w-class="amount">{{it.spend}}</span></div>
                                <div w-class="line balance">
                                    <span w-class="balance_text">每小时余额</span><img src="tb_money" w-class="coin" />
                                    <span w-class="balance_amount" style="color: {{it.totalProfit > 0 ? '#ffffff' : '#e24941'}}">{{(it.totalProfit >= 0 ? '+' : '') + it.totalProfit}}</span>
                                </div>
                            </div>
                            <div w-class="hourly">
                                {{for one of it.stuProfit}}
                                <div w-class="line"><span class="text">{{one.name}}</span><img src="tongji_icon_plus_lv" w-class="sign" /><span w-class="amount">{{one.profit + '/人'}}</span></div>
                                {{end}}
                                <div w-class="line"><span class="text">在校人数</span><span w-class="amount">{{it.stuNum + '/' + it.stuMax}}</span></div>
                            </div>
                        </div>
                        {{for i, room of it.decorationList}}
                        <div w-did="{{room.uname}}" w-class="{{room.load > 0 ? 'room' : 'room closed'}}">
                            <img src="{{room.img}}" w-class="{{room.load > 0 ? 'photo' : 'photo pale'}}" />
                            <span w-class="name">{{room.name}}</span>
                            <span w-class="time">{{room.time}}</span>
                            {{if room.attr > 0}}
                            <div w-class="chip"><img src="{{room.icon}}" w-class="chip_icon" /><span w-class="chip_text">{{room.attr + '/小时'}}</span></div>
                            {{end}}
                            <div w-class="groove"></div>
                            {{if room.load > 0}}<div w-class="fill" style="width: {{Math.round(4.02 * Math.min(100, room.load))}}px"></div>{{end}}
                            <span w-class="percent">{{'完成度' + Math.floor(room.load) + '%'}}</span>
                            <app_c-btn-btnbg w-class="go" on-tap="goroom({{i}})">{
                                "btnname": {{room.isUnlock || room.load > 0 ? 'zybth_upgrade' : 'office_upgrade_grey'}},
                                "txt": {{room.load > 0 ? '前  往' : '未解锁'}}, "fontSize": 34, "readonly": {{!room.isUnlock && room.load <= 0}}
                            }</app_c-btn-btnbg>
                        </div>
                        {{end}}
                    </div>
                </div>
                {{else}}
                <app_c-statistics-achievement-achievement ev-close="closePage">{{it.achInfo}}</app_c-statistics-achievement-achievement>
                {{end}}
            </div>
            <app_c-close-close widget="psd-imgmap" content="zybth_unselected" w-class="close" on-tap="closePage"></app_c-close-close>
        </div>
    </div>
</div>
