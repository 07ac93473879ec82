<div class="cover">
    <div class="backdrop"></div>
    <div w-class="title" class="center"><span class="on_blue">招募厨师</span></div>
    <img src="close" w-class="close" on-tap="cancel" />

    <div w-class="cards">
        {{for person of it.people}}
        <div w-did="{{person.name}}" w-class="card" class="column">
            <div w-class="frame"><img src="{{person.photo}}" w-class="photo" /></div>
            <div w-class="name" class="center"><span class="on_red" w-class="name_text">{{person.name}}</span></div>
            <div w-class="stars">
                {{for star of [1, 2, 3, 4, 5]}}<img src="{{star <= person.stars ? 'star' : 'star_off'}}" w-class="star" />{{end}}
            </div>
            <div w-class="about">
                <span class="text" w-class="line">{{person.about}}</span>
            </div>
            <div w-class="wage" class="row">
                <img src="coin" w-class="coin" />
                <span class="text">工资</span>
                <span class="number" w-class="amount">{{person.wage}}/h</span>
            </div>
            <div class="button_green" w-class="hire" on-tap="ok">
                <img src="coin" w-class="price_coin" />
                <span class="on_green" w-class="price">{{person.price}} 雇佣</span>
            </div>
        </div>
        {{end}}
    </div>

    <img src="alarm" w-class="alarm" />
    <span class="title" w-class="time">{{it.time}}后自动刷新</span>
    <div class="button_yellow" w-class="renew" on-tap="ok">
        <img src="video" w-class="video" /><span class="on_yellow">立即刷新</span>
    </div>

    <img src="js_kaixin_h" w-class="secretary" />
    <div w-class="talk">
        <div w-class="sheet">
            <app_a-widget-runs-runs runs="{{it.talk}}" size="46" line="76"></app_a-widget-runs-runs>
        </div>
    </div>
    <div w-class="speaker" class="center"><span class="on_blue" w-class="name_text">秘书小雅</span></div>
    <img src="hand" w-class="hand" />
</div>
