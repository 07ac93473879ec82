<div class="cover center">
    <app_c-close-close></app_c-close-close>
    <div w-class="stage">
        <img src="getstaff_icon_guang" w-class="{{'light ' + it.lightAnim}}" />
        <img src="getstaff_icon_title" w-class="title" />
        <img src="{{it.image}}" w-class="{{it.isBook ? 'photo book' : 'photo'}}" />
        <div w-class="{{it.isBook ? 'name title_box' : 'name'}}" class="center"><span class="{{it.isBook ? 'on_blue' : 'on_red'}}" w-class="name_text">{{it.name}}</span></div>
        {{if !it.isBook}}
        <div w-class="stars" class="center">
            {{for star of [1, 2, 3, 4, 5]}}{{if star <= it.level}}<img src="chubei_icon_star" w-class="star" />{{end}}{{end}}
        </div>
        <div w-class="information" class="row">
            <img src="kaikao_icon_wenjian" w-class="file" />
            <span class="number" w-class="who">{{it.name}}</span>
            <img src="tb_money" w-class="coin" />
            <span class="text">工资</span><span class="number" w-class="pay">{{it.pay}}/h</span>
        </div>
        {{end}}
        <app_c-btn-btnbg id="confrimBtn" w-class="confirm" btnname="zybth_upgrade" txt="确定" fontSize="{{54}}" ev-click="closePage"></app_c-btn-btnbg>
    </div>
</div>
