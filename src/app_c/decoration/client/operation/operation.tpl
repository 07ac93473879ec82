{{let facility = it.facility}}
<div w-class="bar">
    <div class="row">
        <div w-class="frame" class="center"><img src="{{facility.photoFacilities + '_orange'}}" w-class="photo" /></div>
        <div w-class="about">
            <div class="row">
                <span class="title" w-class="name">{{facility.name}}</span>
                {{for level of [1, 2, 3]}}<img src="{{!facility.lock && level <= facility.level ? 'star' : 'star_off'}}" w-class="star" />{{end}}
            </div>
            <span class="text" w-class="des">{{facility.dec}}</span>
        </div>
    </div>
    <div w-class="gains">
        {{for gain of it.singleAddition}}
        <div w-did="{{gain.state}}" w-class="gain" class="row">
            <img src="{{gain.img}}" w-class="icon" />
            <span class="text" w-class="kind">{{gain.title}}：</span>
            <span class="number">{{gain.num}}</span>
            {{if gain.nextlevel}}<span class="number" w-class="{{gain.nextlevel > 0 ? 'more' : 'more less'}}">{{gain.nextlevel > 0 ? ' (+' + gain.nextlevel + ')' : ' (' + gain.nextlevel + ')'}}</span>{{end}}
        </div>
        {{end}}
    </div>
    <app_c-decoration-client-unlock_button-unlock_button w-class="button" areaPrefix="{{it.areaPrefix}}" facility="{{facility}}" taskTips="{{it.taskTips}}" ev-closeArea="closeArea"></app_c-decoration-client-unlock_button-unlock_button>
</div>
