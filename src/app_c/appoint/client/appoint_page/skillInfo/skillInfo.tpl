<div class="cover center">
    <app_c-close-close ev-closePage="ok"></app_c-close-close>
    <div w-class="card" class="column pop">
        <div w-class="ribbon" class="center"><span class="on_blue" w-class="name">{{it.skillName}}</span></div>
        <img src="cap" w-class="icon" />
        <span class="text" w-class="des">{{it.skillDes}}</span>
    </div>
</div>
