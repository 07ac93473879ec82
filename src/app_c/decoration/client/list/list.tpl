<div scroll_path="y" w-class="list" style="height: {{it2.height}}px">
    <div w-class="column">
        {{for i, facility of it.decoration}}
        {{let isChosen = i === it.currentIdx}}
        <div w-did="{{facility.uname}}" w-class="place" on-tap="switch({{i}})">
            <div w-class="{{isChosen ? 'cell chosen' : facility.lock ? 'cell unbuilt' : 'cell'}}">
                <img src="{{facility.photoFacilities + (isChosen ? '_orange' : facility.lock ? '_grey' : '_blue')}}" w-class="{{facility.lock ? 'photo large' : 'photo'}}" />
                {{if !facility.lock}}
                <div w-class="level" class="center"><span class="on_blue" w-class="digit">{{facility.level}}</span></div>
                <div w-class="stars">
                    {{for level of [1, 2, 3]}}<img src="{{level <= facility.level ? 'star' : 'star_off'}}" w-class="star" />{{end}}
                </div>
                {{end}}
            </div>
            {{if facility.lock}}
            <img src="tb_increase" w-class="plus" />
            {{elseif facility.level < 3}}
            <img src="{{facility.isUnlock ? 'tb_upgrade' : 'up_off'}}" w-class="up" />
            {{end}}
            {{if it2.arrow === i}}
            <app_c-red_dot-arrowTips-arrowTips w-class="arrow" style="transform: rotate(135deg)"></app_c-red_dot-arrowTips-arrowTips>
            {{end}}
        </div>
        {{end}}
    </div>
</div>
